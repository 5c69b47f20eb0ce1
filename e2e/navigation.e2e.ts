/*
 * Checks how the app moves between pages: going back, quick taps, preloading, failed scripts, open
 * dialogs, and fields that must stay in view on a small screen. The tests act as a user through
 * `phone`, and where timing or internals matter, they run code in the page, where
 * `service('http')` gives access to `nav`, the stack of pages, and `util`, which opens questions
 * and loading covers. Navigation is asynchronous, so results are mostly polled instead of read
 * once.
 */
import { simulateAndroid } from './native-phone.ts';
import { expect, test, type Phone } from './app.ts';

/**
 * Gives the name of the page on top of the stack. It reads the name once, so callers poll it if a
 * page change may still be running.
 */
const frontName = ({ page }: Phone) => page.evaluate(async () => (await service('http')).nav.front().name);

test('the back key closes covers and dialogs first, then pages, and at last the app', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.open('AuthVcodePage', { phone: '13800000002' });
  await page.evaluate(async () => {
    const { util } = await service('http');
    // `void` matters here, because the promise of a question settles only once the question is
    // answered or closed. Waiting for it would block the test before it can press the key.
    void util.ask({ message: '继续吗？' });
    util.presentLoading('发送中');
  });
  const question = page.getByText('继续吗？');
  await expect(question).toBeVisible();
  await phone.device('back');
  await expect(page.getByText('发送中')).toBeHidden();
  await expect(question).toBeVisible();
  await phone.device('back');
  await expect(question).toBeHidden();
  // The back key also closes a question that is still being opened.
  await page.evaluate(async () => {
    // Here the answer is awaited on purpose. If the back key missed the question, the promise
    // would stay open and the test would time out.
    const answer = (await service('http')).util.ask({ message: '继续吗？' });
    (window as unknown as { browserDevice: { back(): void } }).browserDevice.back();
    await answer;
  });
  expect(await frontName(phone)).toBe('AuthVcodePage');
  // Two presses while a page is being opened go back twice.
  await page.evaluate(() => {
    // All three calls run in one script, so no round trip to the test gives the page time to
    // finish opening. The stack is LoginVcodePage, AuthVcodePage and the new page. Two steps back
    // leave LoginVcodePage.
    const { browserDevice } = window as unknown as { browserDevice: { open(name: string): void; back(): void } };
    browserDevice.open('CustomerServicePage');
    browserDevice.back();
    browserDevice.back();
  });
  await expect.poll(() => frontName(phone)).toBe('LoginVcodePage');
  // If a question is open, the first of two quick presses closes the question, and the second goes back a page.
  await phone.open('CustomerServicePage');
  await page.evaluate(async () => void (await service('http')).util.ask({ message: '继续吗？' }));
  await expect(question).toBeVisible();
  // Again in one script, so that the second press comes while the question is still closing.
  await page.evaluate(() => {
    const { browserDevice } = window as unknown as { browserDevice: { back(): void } };
    browserDevice.back();
    browserDevice.back();
  });
  await expect.poll(() => frontName(phone)).toBe('LoginVcodePage');
  // Neither of the two presses may be left over and close the app. Only the next one, on the last
  // page, does that.
  expect(await page.evaluate('browserDevice.exited')).toBe(false);
  await phone.device('back');
  await expect.poll(() => page.evaluate('browserDevice.exited')).toBe(true);
});

test('a page whose script can’t be loaded asks the user to try again', async ({ phone }) => {
  // Set up before signing in, because pages can be preloaded from then on and the script would
  // already be there.
  await phone.page.route('**/task.page-*.js', (route) => route.abort());
  await phone.signIn('teacher');
  await phone.tapNotification('bureau', 'task-1');
  await phone.expectToast('页面打开失败，请重试');
});

test('unknown pages don’t open, quick taps open one page, and a new root closes all others', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  expect(await phone.open('NoSuchPage')).toBe(false);
  // Each plain object inherits `toString`, so a careless lookup by name would find something for
  // it although no such page exists.
  expect(await phone.open('toString')).toBe(false);

  await page.evaluate(async () => {
    const { nav, util } = await service('http');
    // Both pushes start before either has finished. The stack must then hold two pages,
    // LoginVcodePage and one AuthVcodePage, not three.
    await Promise.all([nav.push('AuthVcodePage'), nav.push('AuthVcodePage')]);
    void util.ask({ message: '继续吗？' });
  });
  await expect(page.getByText('继续吗？')).toBeVisible();
  expect(await page.evaluate(async () => (await service('http')).nav.pages().length)).toBe(2);
  await page.evaluate(async () => (await service('http')).nav.setRoot('LoginVcodePage'));
  await expect(page.getByText('继续吗？')).toBeHidden();
  // Counts the elements in the document, so the old pages must really be removed, not just be
  // covered by the new root.
  await expect(page.locator('ion-nav > .ion-page')).toHaveCount(1);
});

test('the likely next pages are preloaded', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('dispatcher');
  // Holds the time of the latest request. Preloading counts as finished once a whole second has
  // passed without a new one.
  let last = Date.now();
  page.on('request', () => (last = Date.now()));
  await expect.poll(() => Date.now() - last, { timeout: 20_000 }).toBeGreaterThan(1000);
  // From now on, no script can be loaded.
  await page.route('**/*.js', () => undefined);
  // The route above neither answers nor aborts a request, so a page whose script wasn't preloaded
  // would hang while opening.
  for (const name of ['NotificationPage', 'RepairTodoPage', 'DangerListPage', 'DangerReportPage']) {
    expect(await phone.open(name)).toBe(true);
  }
});

test('each way back asks for confirmation once before a form closes; leaving it during its request asks, too', async ({
  phone,
}) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerReportPage', { area: { id: 'primary-area-4', name: '102教室' } });
  await page.evaluate(async () => {
    const { nav, util } = await service('http');
    // The function given to `askBeforeLeaving` decides by its result whether the page may close.
    // Here, that is the user's answer to the question.
    nav.front().askBeforeLeaving(() => util.ask({ message: '放弃填写的内容？', cancel: '取消' }));
  });
  const question = page.getByText('放弃填写的内容？');
  for (const leave of phone.backActions()) {
    await leave();
    // A count of exactly one shows that a single gesture doesn't ask twice. Cancelling keeps the
    // page open, so the next way back starts from the same place.
    await expect(question).toHaveCount(1);
    await phone.answer('取消');
    await expect(question).toBeHidden();
  }

  await front.getByLabel('隐患文字描述').fill('墙上有裂缝');
  // The delay keeps the request pending while the user leaves, and only then does it fail.
  await phone.answerNext({ path: '/v1/danger/create', delay: 3000, drop: true });
  await phone.tap('提交');
  await expect(page.getByText('上报中')).toBeVisible();
  // The first press takes away the loading cover, and the second asks whether to leave during the
  // request.
  await phone.device('back');
  await phone.device('back');
  await phone.answer('确定', '上报中，确定离开？');
  await expect(page.getByRole('tablist')).toBeVisible();
  // The user still learns that the request has failed.
  await phone.expectToast('刚才的内容可能没有提交成功：网络连接失败，请重试');
});

test('on Android, only the system’s gesture goes back, not the swipe of the app', async ({ phone }) => {
  const { page } = phone;
  const android = await simulateAndroid(page);
  // The second of the back actions is the app's own swipe.
  const [, swipe] = phone.backActions();
  await phone.signIn('teacher');
  // The second round registers a check that agrees at once. The swipe must stay without effect on
  // such a page, too, and the system's event must still go back.
  for (const asks of [false, true]) {
    await page.evaluate(async (asks) => {
      const { nav } = await service('http');
      await nav.push('DangerListPage');
      await nav.push('RepairListPage');
      if (asks) nav.front().askBeforeLeaving(() => true);
    }, asks);
    // Android also sends the touches of its own back gesture to the app.
    await swipe!();
    // RepairListPage lies on top of DangerListPage, so the event has to lead exactly one page
    // down.
    await android.fireEvent('App.backButton');
    await expect.poll(() => frontName(phone)).toBe('DangerListPage');
  }
});

test('the keyboard doesn’t cover the focused field', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('principal');
  await phone.open('MonthReportAddPage');
  const last = phone.front.getByLabel('安全生产情况');
  await last.focus();
  // The smaller window stands in for the keyboard, which takes 334 of the 844 pixels here. A ratio
  // of 1 demands that the whole field is in view, not just an edge.
  await page.setViewportSize({ width: 390, height: 510 });
  await expect(last).toBeInViewport({ ratio: 1 });
  // In landscape, the keyboard leaves little space.
  await page.setViewportSize({ width: 844, height: 190 });
  await expect(last).toBeInViewport({ ratio: 1 });

  // The full height comes back first, so that the panel of the filter opens without a keyboard and
  // the window shrinks only after its field has the focus.
  await page.setViewportSize({ width: 390, height: 844 });
  await phone.open('RepairListPage');
  await phone.tap('筛选');
  const word = phone.front.getByLabel('关键字');
  await word.focus();
  await page.setViewportSize({ width: 844, height: 190 });
  await expect(word).toBeInViewport({ ratio: 1 });
});

test('the panel of a filter fits on the screen in landscape', async ({ phone }) => {
  // Turned before signing in, so that the pages are laid out in landscape from the beginning.
  await phone.page.setViewportSize({ width: 844, height: 390 });
  await phone.signIn('principal');
  await phone.open('SchoolSelectListPage');
  await phone.tap('教育阶段');
  await expect(phone.front.getByRole('button', { name: '完成' })).toBeInViewport({ ratio: 1 });
});

test('a query that fails after its page was left shows no error', async ({ phone }) => {
  const { page } = phone;
  const path = '/v1/app/appSafeWorkCount/getCount';
  await phone.signIn('dispatcher');
  await phone.open('SafetyWorkListPage');
  await phone.tap('安全巡查');
  // The wait starts before the query is sent. Otherwise, the failure could pass unnoticed.
  const lost = page.waitForEvent('requestfailed', (request) => request.url().includes(path));
  await phone.answerNext({ path, delay: 1000, drop: true });
  await phone.tap('提交');
  await expect(page.getByText('查询中')).toBeVisible();
  await phone.device('back');
  await phone.device('back');
  await phone.answer('确定');
  await expect(page.getByRole('tablist')).toBeVisible();
  await lost;
  // `isVisible` looks only once and doesn't wait, so a late error message gets a moment to appear
  // first. Unlike a failed report, a failed query loses nothing that the user has entered.
  await page.waitForTimeout(200);
  expect(await page.getByRole('status').isVisible()).toBe(false);
});

test('settings in the app’s address can’t hide questions or run scripts', async ({ phone }) => {
  const { page } = phone;
  // Ionic takes parameters that begin with "ionic:" as its configuration. These would allow HTML
  // in messages, switch off its sanitizer and put a plain text in place of the alert's opening
  // animation.
  await page.goto(`${phone.gateway.url}/?ionic:innerHTMLTemplatesEnabled=1&ionic:sanitizerEnabled=&ionic:alertEnter=x`);
  await page.locator('ion-nav > .ion-page').waitFor();
  // If the message were treated as HTML, the image would fail to load and its script would run.
  // The check below finds the whole text, tag included, only if it is shown literally.
  const message = '<img src="data:," onerror="document.title = localStorage.getItem(\'token\')">.xlsx';
  await page.evaluate(async (message) => void (await service('http')).util.ask({ message }), message);
  await expect(page.getByText(message)).toBeVisible();
  // Playwright also regards a fully transparent element as visible, so the opacity is checked
  // separately.
  await expect(page.locator('.alert-wrapper')).toHaveCSS('opacity', '1');
});
