import { expect, test } from './app.ts';

const REPORTS = '/v1/pinspectionReport/search';
const REFUSED = { status: 1001 };

test('refused reports are asked for until they come, another year is picked or the page is left', async ({ phone }) => {
  const { front, page } = phone;
  const thisYear = new Date().getFullYear();
  const pick = async (year: number) => {
    await front.getByRole('button', { name: /^\d+ 年$/ }).tap();
    await page
      .getByRole('button', { name: `${year} 年`, exact: true })
      .last()
      .tap();
  };
  const asked = async () => (await phone.requests(REPORTS)).map(({ body }) => [body.keyYear, body.page]);

  await phone.signIn('police');
  await phone.answerNext({ path: '/v1/school/search', body: REFUSED });
  await phone.open('PoliceWorkingRecordPage');
  await expect(front.getByText('抱歉：获取数据失败')).toBeVisible();
  await expect(front.getByRole('heading', { name: '临江区实验小学工作月报' })).toBeVisible();
  await expect(front.getByText('填报人：郑国栋').first()).toBeVisible();

  await phone.answerNext({ path: REPORTS, body: REFUSED });
  await pick(thisYear - 2);
  await expect(front.getByText('抱歉：获取数据失败')).toBeVisible();
  await pick(thisYear - 1);
  await front.getByRole('button', { name: `${thisYear - 1}年12月工作月报` }).hover();
  await page.mouse.wheel(0, 2000);
  await expect(front.getByRole('button', { name: `${thisYear - 1}年01月工作月报` })).toBeVisible();

  await phone.answerNext({ path: REPORTS, body: REFUSED });
  await pick(thisYear);
  await expect(front.getByText('抱歉：获取数据失败')).toBeVisible();
  await phone.device('back');
  await page.waitForTimeout(2500);
  const [first, ...later] = await asked();
  expect(first).toEqual([undefined, 0]);
  expect(later.filter(([year]) => year)).toEqual([
    [`${thisYear - 2}`, 0],
    [`${thisYear - 1}`, 0],
    [`${thisYear - 1}`, 1],
    [`${thisYear}`, 0],
  ]);
});
