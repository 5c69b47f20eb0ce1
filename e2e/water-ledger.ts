import { expect, type Phone } from './app.ts';

const RED = 'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGM4ISeHFTEMLQkAkL9BAbKfPiIAAAAASUVORK5CYII=';

export const tap = ({ front }: Phone, name: string | RegExp) => front.getByRole('button', { name }).first().tap();

export async function answer({ page }: Phone, question: string, button: string): Promise<void> {
  const alert = page.getByRole('alertdialog').filter({ hasText: question });
  await alert.getByRole('button', { name: button }).tap();
  await expect(alert).toHaveCount(0);
}

/** The present semester comes first. */
export async function chooseSemester(phone: Phone, place = 0): Promise<string> {
  await tap(phone, /^学期/);
  const choice = phone.page.locator('ion-action-sheet').getByRole('button', { name: '学期' }).nth(place);
  const name = (await choice.textContent())!.trim();
  await choice.tap();
  return name;
}

export async function addEntry(phone: Phone, unit: string): Promise<void> {
  const { front, page } = phone;
  await tap(phone, '添加');
  await tap(phone, '设施设备名称');
  await tap(phone, /^饮水机/);
  await tap(phone, unit);
  await expect(front.getByRole('button', { name: '设施设备名称' })).toContainText(unit);
  await front.getByLabel('选择日期').fill('2026-12-30');
  await front.getByLabel('数量').fill('2个');
  await phone.device('pick', [{ name: '合格证.png', type: 'image/png', base64: RED }]);
  await tap(phone, '添加图片');
  await page.getByRole('button', { name: '从相册选取' }).tap();
  await front.getByLabel('执行人').fill('吴建平');
  await front.getByLabel('检查者').fill('陈志刚');
  await tap(phone, '确定');
  await expect(front.getByRole('button', { name: `1. 饮水机-${unit}` })).toBeVisible();
}
