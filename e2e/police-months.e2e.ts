/*
 * Browser tests for the police officer's monthly reports and patrol calendar when requests are
 * refused or lost. The first test provokes a refusal at several moments and finally compares the
 * recorded requests with the exact list expected, so an extra or missing repeat anywhere in the
 * test shows up at its end. The second follows one patrol day from a failed load through the
 * sign-off to its finished record.
 */
import { expect, test } from './app.ts';

const REPORTS = '/v1/pinspectionReport/search';
const REFUSED = { status: 1001 };

test('a refused list is requested again unless the user selects another year or leaves the page', async ({ phone }) => {
  const { front, page } = phone;
  const thisYear = new Date().getFullYear();
  // The first tap opens the choice of years from the button showing the current one. If two
  // buttons have the same name, last() takes the one later in the DOM.
  const pickYear = async (year: number) => {
    await phone.tap(/^\d+ 年$/);
    await page
      .getByRole('button', { name: `${year} 年`, exact: true })
      .last()
      .tap();
  };
  const requestedPages = async () => (await phone.requests(REPORTS)).map(({ body }) => [body.keyYear, body.page]);

  await phone.signIn('police');
  await phone.answerNext({ path: '/v1/school/search', body: REFUSED });
  await phone.open('PoliceWorkingRecordPage');
  await expect(front.getByText('抱歉：获取数据失败')).toBeVisible();
  await expect(front.getByRole('heading', { name: '临江区实验小学工作月报' })).toBeVisible();
  // The app tries again without a tap, and loads the first two pages of reports.
  await expect.poll(requestedPages).toHaveLength(2);

  await phone.answerNext({ path: REPORTS, body: REFUSED });
  // The next year is picked while this refusal is still shown, so year - 2 must appear only once
  // in the final list.
  await pickYear(thisYear - 2);
  await expect(front.getByText('抱歉：获取数据失败')).toBeVisible();
  let refusals = 0;
  // Page 0 is falsy and never reaches the counter. The first request for a later page is refused
  // and raises refusals to 1; the repeat goes through. fallback() hands requests on to handlers
  // registered earlier, which continue() would skip.
  await page.route(`**${REPORTS}*`, (route) =>
    route.request().postDataJSON().page && !refusals++ ? route.fulfill({ json: REFUSED }) : route.fallback(),
  );
  await pickYear(thisYear - 1);
  // The wheel scrolls whatever is under the mouse, so the pointer must first be over the list.
  await front.getByRole('button', { name: `${thisYear - 1}年12月工作月报` }).hover();
  await page.mouse.wheel(0, 2000);
  await expect.poll(() => refusals).toBe(1);
  // A refused further page shows no toast: the loading text stays until the repeat brings the
  // remaining months, down to January.
  await page.waitForTimeout(500);
  await expect(front.getByText('加载中...')).toBeVisible();
  await expect(page.getByRole('status')).toBeHidden();
  await expect(front.getByRole('button', { name: `${thisYear - 1}年01月工作月报` })).toBeVisible();

  await phone.answerNext({ path: REPORTS, body: REFUSED });
  await pickYear(thisYear);
  await expect(front.getByText('抱歉：获取数据失败')).toBeVisible();
  await phone.device('back');
  // A repeat that survived leaving the page would have time to add a second entry for this year.
  await page.waitForTimeout(2500);
  const [first, ...later] = await requestedPages();
  expect(first).toEqual([undefined, 0]);
  // Requests without a year come from the first load and are filtered out. Page 1 of last year is
  // listed once, because the refusal made by the route above isn't recorded.
  expect(later.filter(([year]) => year)).toEqual([
    [`${thisYear - 2}`, 0],
    [`${thisYear - 1}`, 0],
    [`${thisYear - 1}`, 1],
    [`${thisYear}`, 0],
  ]);
});

test('a day in the calendar opens the patrol’s log, or its record after the sign-off', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('police');
  await phone.open('PoliceSigninPage');
  const newest = await front
    .getByRole('heading', { name: /日 巡查记录$/ })
    .first()
    .innerText();
  // The digits stay strings, so a leading zero survives for the month field and the path, while
  // Number() removes it for the group name.
  const [year, month, day] = newest.match(/\d+/g)!;
  const days = front.getByRole('group', { name: `${year}年${Number(month)}月` }).getByRole('button');
  const patrolled = days.nth(Number(day) - 1);

  await phone.tap(/^巡查记录$/);
  await front.getByLabel('月份').fill('2020-02');
  const dates = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => `${from + index}`);
  // 1 February 2020 was a Saturday and weeks begin on Sunday, so 26 to 31 January come first: 6 +
  // 29 + 7 = 42 cells, or six weeks. Only the 29 days of the month itself are disabled buttons.
  await expect(front.getByRole('group').locator('> *')).toHaveText([...dates(26, 31), ...dates(1, 29), ...dates(1, 7)]);
  await expect(front.getByRole('group').getByRole('button', { disabled: true })).toHaveCount(29);
  await phone.answerNext({ path: `/v1/sigin/findPoliceSigns/${year}-${month}`, drop: true });
  await front.getByLabel('月份').fill(`${year}-${month}`);
  await expect(front.getByText('网络连接失败，请重试')).toBeVisible();
  // Until the month has loaded, no day is known to have a patrol, so even this one can't be
  // opened.
  await expect(patrolled).toBeDisabled();
  await phone.tap('重新加载');

  await patrolled.tap();
  await front.getByLabel('巡查情况').fill('放学护学，秩序良好');
  await phone.tap('完成巡查并签离');
  // The locator is resolved again at each use, so the same day is found after the return from the
  // log.
  await patrolled.tap();
  await expect(front.getByRole('heading', { name: '巡查详情' })).toBeVisible();
  await expect(front.getByText('放学护学，秩序良好')).toBeVisible();
  await expect(front.getByText('已签离')).toBeVisible();
});
