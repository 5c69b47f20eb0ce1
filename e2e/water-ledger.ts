/*
 * Steps for filling in a water-equipment disinfection record, shared by the tests that use it.
 * `addEntry` opens the entry form and lets `chooseDevice` pick the device there, while
 * `chooseSemester` returns the label it tapped so that a test can find the record by it later. The
 * steps keep no state and act on the phone they are given.
 */
import { expect, type Phone } from './app.ts';
import { attach } from './steps.ts';

/** `place` is 0 for the current semester, 1 for the previous one. */
export async function chooseSemester(phone: Phone, place = 0): Promise<string> {
  await phone.tap(/^学期/);
  const choice = phone.page.locator('ion-action-sheet').getByRole('button', { name: '学期' }).nth(place);
  // Read before the tap: the locator looks the button up again on each use, and the tap may close
  // the sheet.
  const name = (await choice.textContent())!.trim();
  await choice.tap();
  return name;
}

export async function chooseDevice(phone: Phone, code: string): Promise<void> {
  const { front } = phone;
  await phone.tap('设施设备名称');
  await phone.tap(/^饮水机/);
  await expect(front.getByRole('button', { name: code })).toBeVisible();
  await expect(front.getByRole('button', { name: 'YS-005' }), 'scrapped device').toHaveCount(0);
  await phone.tap(code);
  await expect(front.getByRole('button', { name: '设施设备名称' })).toContainText(code);
}

export async function addEntry(phone: Phone, deviceCode: string): Promise<void> {
  const { front } = phone;
  await phone.tap('添加');
  await chooseDevice(phone, deviceCode);
  await front.getByLabel('选择日期').fill('2026-12-30');
  await front.getByLabel('数量').fill('2个');
  await attach(phone, '合格证.png');
  await front.getByLabel('执行人').fill('吴建平');
  await front.getByLabel('检查者').fill('陈志刚');
  await phone.tap('确定');
  // The new entry is expected as number 1, which moves earlier entries down.
  await expect(front.getByRole('button', { name: `1. 饮水机-${deviceCode}` })).toBeVisible();
}

export async function removeEntry(phone: Phone): Promise<void> {
  await phone.front.getByRole('button', { name: '删除' }).first().tap();
  await phone.answer('是', '是否删除');
}
