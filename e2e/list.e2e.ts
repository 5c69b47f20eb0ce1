/*
 * Checks how lists load, scroll and search, chiefly in situations where a reply fails, comes late
 * or arrives behind another page. Queued replies for one address are used in turn, so their order
 * in a test has to match the order of the requests that the app sends. Waits of fixed length
 * appear where a test must show that nothing more happens. The largest test serves ten thousand
 * rows at once and measures which of them are rendered and where they stand.
 */
import { expect, test, type Phone } from './app.ts';
import { choosePeople, pickDangerArea, select, submit } from './steps.ts';

const SEARCH = '/v1/danger/searchAboutMe';
/**
 * Numbers the rows from `first`, so that a page can continue the one before: `rows(2, '甲', 10)`
 * gives 甲10 and 甲11.
 */
const rows = (count: number, name: string, first = 0) =>
  Array.from({ length: count }, (_, index) => ({
    id: `${name}-${first + index}`,
    state: 'CREATED',
    description: `${name}${first + index}`,
    createTime: 1_700_000_000_000,
  }));
/**
 * `total` is what the service claims to have, `count` is how many rows this page holds. `reply(25,
 * '甲', 10, 15)` carries 甲10 to 甲24 of 25, and without `count` the page holds everything.
 */
const reply = (total: number, name: string, first = 0, count = total) => ({
  path: SEARCH,
  body: { status: 0, data: { rows: rows(count, name, first), total } },
});

/**
 * An Ionic page doesn't scroll in `ion-content` itself but in an inner element, which is only
 * available through this asynchronous call.
 */
const scrollTopOf = ({ front }: Phone) =>
  front
    .locator('ion-content')
    .evaluate(async (content) => (await (content as HTMLIonContentElement).getScrollElement()).scrollTop);

test('rows that failed to load are requested again; a late reply isn’t shown on the next tab', async ({ phone }) => {
  const { front, page } = phone;
  const retry = front.getByRole('button', { name: '加载失败，点此重试' });
  const requestedPages = async () => (await phone.requests(SEARCH)).map(({ body }) => body.page);
  await phone.signIn('teacher');
  // A successful status without rows must be treated as a failed load. After it come ten good
  // rows, two lost replies for the next page, and at last the missing fifteen rows.
  await phone.answerNext({ path: SEARCH, body: { status: 0, data: {} } });
  await phone.answerNext(reply(25, '甲', 0, 10));
  for (let lost = 0; lost < 2; lost++) await phone.answerNext({ path: SEARCH, drop: true, delay: 600 });
  await phone.answerNext(reply(25, '甲', 10, 15));
  await phone.open('DangerListPage');
  await expect(front.getByText('网络连接失败，请重试')).toBeVisible();
  await phone.tap('重新加载');
  await front.getByText('甲3').hover();
  // The first two requests are the failed load and its repetition. Each round of scrolling may
  // then add one request for page 1, although the earlier one failed.
  for (const pages of [
    [0, 0, 1],
    [0, 0, 1, 1],
  ]) {
    for (let step = 0; step < 10; step++) await page.mouse.wheel(0, 40);
    await expect(retry).toBeAttached();
    // Long enough for a needless repetition to show up: without scrolling or a tap, a failed page
    // must not be requested again.
    await page.waitForTimeout(500);
    expect(await requestedPages()).toEqual(pages);
  }
  await retry.tap();
  await expect(front.getByText('甲10')).toBeVisible();
  expect(await requestedPages()).toEqual([0, 0, 1, 1, 1]);
  // With rows already on the screen, a failed reload is reported by a toast.
  await phone.answerNext({ path: SEARCH, drop: true });
  await front.getByRole('tab', { selected: true }).last().tap();
  await phone.expectToast('加载失败：网络连接失败，请重试');

  // The first tab's reply takes 1500 ms, the second tab's comes at once. Waiting 2000 ms lets the
  // late one arrive, and two rows instead of three show that it was ignored.
  await phone.answerNext({ ...reply(3, '迟'), delay: 1500 });
  await phone.answerNext(reply(2, '新'));
  await front.getByRole('tab', { name: '已完成' }).tap();
  await front.getByRole('tab', { name: '已撤销' }).tap();
  await expect(front.getByText('新1')).toBeVisible();
  await phone.page.waitForTimeout(2000);
  await expect(front.locator('app-record-row')).toHaveCount(2);
});

test('if a list behind another page loads too few rows to fill the screen, it loads more after going back', async ({
  phone,
}) => {
  await phone.signIn('teacher');
  // The reply brings only two of four rows and is delayed, so that it arrives while the report
  // page covers the list.
  await phone.answerNext({ ...reply(4, '甲', 0, 2), delay: 1000 });
  await phone.answerNext(reply(4, '甲', 2, 2));
  // Must be set up before the list opens, or the response could pass unnoticed.
  const arrived = phone.page.waitForResponse(/searchAboutMe/);
  await phone.open('DangerListPage');
  await phone.open('DangerReportPage');
  await arrived;
  await phone.device('back');
  // 甲3 is in the second reply, so seeing it proves that the list asked for more without being
  // scrolled.
  await expect(phone.front.getByText('甲3')).toBeVisible();
});

test('the list scrolls to a new report, and stays in place when a report is taken back', async ({ phone }) => {
  const { front, page } = phone;
  const scrolled = () => scrollTopOf(phone);
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  await front.getByRole('tab', { name: '全部' }).tap();
  await front.getByRole('button', { name: '伸缩门轨道翘起' }).hover();
  await page.mouse.wheel(0, 2000);
  // The list must first be well away from the top. Otherwise the new row would be visible without
  // any scrolling by the app.
  await expect.poll(scrolled).toBeGreaterThan(300);
  await phone.tap('手动上报');
  await front.getByLabel('隐患文字描述').fill('井盖松动');
  await pickDangerArea(phone, '田径场');
  await submit(phone);
  const row = front.locator('app-record-row', { hasText: '井盖松动' });
  await expect(row.getByRole('button', { name: '井盖松动' })).toBeInViewport();

  await row.getByRole('button', { name: '井盖松动' }).hover();
  // A small offset that differs from 0 and leaves the row in reach. It would be lost if taking the
  // report back rebuilt the list from the top.
  await page.mouse.wheel(0, 30);
  await expect.poll(scrolled).toBe(30);
  await row.getByRole('button', { name: '撤销上报' }).tap();
  await phone.answer('确定');
  await expect(row).toContainText('已撤销');
  expect(await scrolled()).toBe(30);
});

test('dispatching a danger keeps the scroll position of the to-do list', async ({ phone }) => {
  const { front, page } = phone;
  const rows = front.locator('app-record-row');
  await phone.signIn('dispatcher');
  // The low screen makes four rows too tall to fit, so there is a scroll position to keep.
  await page.setViewportSize({ width: 390, height: 440 });
  await phone.open('DangerTodoPage');
  await expect(rows).toHaveCount(4);
  // Playwright scrolls an element into view before it taps, which moves the list down before the
  // dispatch page opens.
  await rows.last().getByRole('button').tap();
  await select(phone, '隐患级别', '重大隐患');
  await select(phone, '隐患类别', '校内安全隐患');
  await choosePeople(phone, '处理负责人', '吴建平');
  await choosePeople(phone, '验收人员', '陈志刚');
  await submit(phone);
  // Waits for the new count, which the page loads after the list.
  await expect(front.getByRole('tab', { name: '待分派' })).toHaveText('待分派 3');
  // With one row fewer the exact position may shift, hence a lower bound. A jump to the top would
  // give 0.
  expect(await scrollTopOf(phone)).toBeGreaterThan(100);
});

for (const { height, page: name, path, text } of [
  { height: 'equal height', page: 'DangerListPage', path: SEARCH, text: 'description' },
  { height: 'unequal height', page: 'PatrolListPage', path: '/v1/patrol/search/mine', text: 'name' },
])
  test(`ten thousand rows of ${height} need few elements in the DOM, and stay in place`, async ({ phone }) => {
    const { front, page } = phone;
    await phone.signIn('teacher');
    const { body } = reply(10_000, '行');
    // On the second page `at * 7 % 60` varies the length of the text: row 1 gets 7 repetitions,
    // row 8 gets 56 and row 9 only 3, so neighbours differ in height.
    const rows = body.data.rows.map((row, at) => ({ ...row, [text]: `行${at}。${'很长'.repeat((at * 7) % 60)}` }));
    await page.route(
      ({ pathname }) => pathname.endsWith(path),
      (route) => route.fulfill({ json: { status: 0, data: { rows, total: rows.length } } }),
    );
    await phone.open(name);
    await expect(front.getByText('行0。')).toBeVisible();
    const count = () => page.locator('*').count();
    const before = await count();
    /** Scrolls to `place` (pixels, or a share of the height up to 1), and returns the position. */
    const scrollTo = (place?: number) =>
      front.locator('ion-content').evaluate(async (content, to) => {
        const scroller = await (content as HTMLIonContentElement).getScrollElement();
        // Without a place it only reports the position. A share of 0.3 goes to 30% of the height,
        // while 1 is still a share and means the bottom.
        if (to) scroller.scrollTo(0, to > 1 ? to : scroller.scrollHeight * to);
        return scroller.scrollTop;
      }, place);
    const visibleRows = () =>
      front.getByText(/^行\d+。/).evaluateAll((lines) =>
        lines.flatMap((line) => {
          const { top, bottom } = line.getBoundingClientRect();
          // Rows that are rendered but outside the screen are left out. `slice(1)` removes 行, and
          // `parseInt` stops at the full stop, so 行12。 gives 12.
          return bottom > 0 && top < innerHeight ? parseInt(line.textContent!.slice(1)) : [];
        }),
      );
    const seen: [place: number, rows: number[]][] = [];
    for (const share of [0.3, 0.7, 1]) {
      await scrollTo(share);
      await expect(async () => {
        // The last visible row must lie within 2% of the share, for example within 200 rows of row
        // 3000 at 0.3. It is tried repeatedly, because rendering follows the scrolling.
        expect(Math.abs(Math.max(...(await visibleRows())) / rows.length - share)).toBeLessThan(0.02);
      }).toPass();
      // Waits until the height of the rows above is measured.
      await page.waitForTimeout(200);
      seen.push([await scrollTo(), await visibleRows()]);
      expect(await count()).toBeLessThan(before * 1.5);
    }
    // The same scroll position shows the same rows again, although they were removed from the DOM.
    for (const [place, numbers] of seen) {
      await scrollTo(place);
      await expect.poll(visibleRows).toEqual(numbers);
    }

    // Scrolling up renders rows above the screen. They don't shift the visible rows, even without scroll anchoring,
    // which iPhones lack.
    await front.locator('ion-content').evaluate(async (content) => {
      (await (content as HTMLIonContentElement).getScrollElement()).style.overflowAnchor = 'none';
    });
    await scrollTo(0.5);
    await page.mouse.move(200, 400);
    for (let turn = 0; turn < 5; turn++) {
      await page.waitForTimeout(200);
      const line = await front
        .getByText(/^行\d+。/)
        .evaluateAll((lines) => lines.find((one) => one.getBoundingClientRect().top > 0)!.textContent!);
      // The text finds one row only: 行5。 is contained in neither 行15。 nor 行50。.
      const visibleRow = front.getByText(line);
      const before = (await visibleRow.boundingBox())!.y;
      await page.mouse.wheel(0, -500);
      await page.waitForTimeout(200);
      // Turning the wheel up by 500 must move the row down by just 500. Any other distance means
      // that newly rendered rows above pushed it.
      expect(Math.round((await visibleRow.boundingBox())!.y - before)).toBe(500);
    }
  });

test('a list of devices can show only one area; Enter and pulling it down search again for the current text', async ({
  phone,
}) => {
  const { front } = phone;
  const field = front.getByRole('searchbox');
  await phone.signIn('teacher');
  await phone.open('EquipmentSelectListPage');
  // Lists the text of each search so far. The first search has none, which shows as undefined,
  // whereas a cleared field is sent as an empty text.
  const searched = async () => (await phone.requests('/v1/device/search')).map(({ body }) => body.filters[0].value);
  // Fires the refresher's own event instead of imitating the drag.
  const pull = () => front.locator('ion-refresher').dispatchEvent('ionRefresh');
  await field.fill('灭火');
  expect(await searched()).toEqual([undefined]);
  await pull();
  await expect.poll(searched).toEqual([undefined, '灭火']);
  await field.press('Enter');
  await expect.poll(searched).toEqual([undefined, '灭火', '灭火']);
  // The text hasn't changed since the last search, yet Enter must search again.
  await field.press('Enter');
  await expect.poll(searched).toEqual([undefined, '灭火', '灭火', '灭火']);
  await field.fill('');
  await pull();
  await expect.poll(searched).toEqual([undefined, '灭火', '灭火', '灭火', '']);

  const area = [{ id: 'primary-area-32', name: '配电房' }];
  await phone.open('EquipmentSelectListPage', { isAreaCode: true, area });
  // An array with one pattern also requires that there is exactly one choice, so devices of other
  // areas would fail here.
  await expect(front.locator('button[choice]')).toHaveText([/干粉灭火器/]);
  await phone.tap('干粉灭火器');
  await expect(front.locator('button[choice]')).toHaveText([/配电房/]);

  // A page with only a search text doesn't stay open after the end of the session.
  await phone.device('back');
  await phone.device('back');
  phone.gateway.reset();
  await pull();
  await phone.expectPage('LoginVcodePage', {});
});
