/*
 * Tests what surrounds the app's pages: the first agreement, updates, the launcher, scanned codes,
 * web apps and notifications. The tests act through `phone`, which also plays the device's part
 * for the back key, scans and tapped notifications. A reply set with `answerNext` serves one
 * request, so it is prepared before the step that sends it. `expectPage` checks the page in front
 * and its parameters, and `browserDevice.exited` tells whether the app has closed itself.
 */
import { expect, test } from './app.ts';
import { submit } from './steps.ts';

const VERSION = '/v1/distribution/ANDROID/version/latest';
const POLICY = '/v1/privacy/policy/version';
/**
 * Wraps data as a successful reply. This status is in the body and is not the HTTP status that
 * `answerNext` takes beside it.
 */
const ok = (data: unknown) => ({ status: 0, data });

test.describe('on a new phone', () => {
  // With this setting the app starts as on a phone where it has never run, so the agreement comes
  // up. The tests outside this group start without it.
  test.use({ startedBefore: false });

  test('the app checks for updates only after the user’s consent, and shows a new policy once', async ({ phone }) => {
    const { page } = phone;
    // Adds up the requests to both paths since the test began. The sum is 0 before the consent, 2
    // after it and 6 after two more starts.
    const sent = async () => (await Promise.all([VERSION, POLICY].map((path) => phone.requests(path)))).flat().length;
    await phone.start();
    await expect(page.getByRole('heading', { name: '欢迎使用' })).toBeVisible();
    await phone.tap('《用户协议》');
    await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('用户协议');
    await phone.tap('返回');
    await phone.tap('不同意');
    // Refusing asks once more, and reading again is not a consent, so neither request may have
    // been sent by now.
    await phone.answer('再次阅读');
    expect(await sent()).toBe(0);

    // The pattern is anchored, because the label 不同意 contains 同意 too.
    await phone.tap(/^同意$/);
    await expect.poll(sent).toBe(2);
    await expect(page.getByRole('button', { name: '进入应用' })).toBeVisible();

    await phone.answerNext({ path: POLICY, body: ok({ version: '2' }) });
    await phone.start();
    await expect(page.getByRole('heading', { name: '隐私政策更新提醒' })).toBeVisible();
    await phone.tap(/^同意$/);
    // The version is stored as JSON, so the quotes are part of the value. Waiting for it makes
    // sure that the consent is saved before the next start.
    await expect.poll(() => page.evaluate(() => localStorage.getItem('app.AgreementVersion'))).toBe('"2"');
    // Version 2 has to be prepared again, because the earlier answer was used up by the start
    // before.
    await phone.answerNext({ path: POLICY, body: ok({ version: '2' }) });
    await phone.start();
    // Waits for the third pair of requests. Without this, the reminder could be hidden only
    // because the app has not asked yet.
    await expect.poll(sent).toBe(6);
    await expect(page.getByRole('heading', { name: '隐私政策更新提醒' })).toBeHidden();
  });

  test('if the agreement fails to open, the next start shows it', async ({ phone }) => {
    const { page } = phone;
    // Blocks the script of the agreement page, which is loaded separately, so the page can't open.
    await page.route('**/agreement.page-*.js', (route) => route.abort());
    await phone.start();
    await phone.expectToast('页面打开失败，请重试');
    await page.unroute('**/agreement.page-*.js');
    await phone.start();
    await expect(page.getByRole('heading', { name: '欢迎使用' })).toBeVisible();
    // The user has consented in neither start, so no check for updates may have been sent.
    expect(await phone.requests(VERSION)).toEqual([]);
  });

  test('the back key closes the app while the agreement is shown', async ({ phone }) => {
    await phone.start();
    await expect(phone.page.getByRole('button', { name: '不同意' })).toBeVisible();
    await phone.device('back');
    await expect.poll(() => phone.page.evaluate('browserDevice.exited')).toBe(true);
    // Leaving with the back key is not a consent, so nothing may be stored.
    expect(await phone.page.evaluate(() => localStorage.getItem('app.firstAgreement'))).toBeNull();
  });
});

test('a required update lets the user only download it or close the app', async ({ phone }) => {
  const { page, gateway } = phone;
  const release = { version: '1.0.0.1', required: true, downloadUrl: `${gateway.pagesUrl}/campus.apk` };
  await phone.answerNext({ path: VERSION, body: ok(release) });
  await phone.start();
  const question = page.getByText('发现新版本1.0.0.1,是否立即升级？');
  await expect(question).toBeVisible();
  // Replaces the root page below the question. The question must survive this, or the user could
  // go on without the update.
  await page.evaluate(async () => (await service('http')).nav.setRoot('LoginVcodePage'));
  await expect(question).toBeVisible();
  expect(await page.evaluate('browserDevice.exited')).toBe(false);
  // Here the exit is only recorded and the page lives on, with the question still open. That is
  // why the test can give the other answer afterwards.
  await phone.answer('退出');
  await expect.poll(() => page.evaluate('browserDevice.exited')).toBe(true);
  // The wait starts before the tap that causes the download, and is awaited only after it.
  // Awaiting it here would block the test before the tap.
  const download = page.waitForEvent('download');
  await phone.answer('确定');
  expect((await download).suggestedFilename()).toBe('campus.apk');
  await expect(page.getByRole('alertdialog')).toBeHidden();
});

test('two simultaneous checks for an update ask once, and declining a required update still closes the app', async ({
  phone,
}) => {
  const { page } = phone;
  const release = { path: VERSION, body: ok({ version: '9', required: true, downloadUrl: 'x' }) };
  await phone.signIn('teacher');
  // The check at the start gets this late reply and the one from the settings gets the quick reply
  // below, so the late reply arrives while the question is already open.
  await phone.answerNext({ ...release, delay: 2000 });
  await phone.answerNext(release);
  // Set up before the start, so that no reply is missed. The first match is the quick reply and
  // the second the late one.
  const late = page.waitForResponse(/version\/latest/).then(() => page.waitForResponse(/version\/latest/));
  await phone.start();
  // The sign-in has already led to one check, so a count of 2 means that the start has taken the
  // late answer. Only then may the settings send theirs.
  await expect.poll(async () => (await phone.requests(VERSION)).length).toBe(2);
  await phone.open('SettingPage');
  await phone.tap('检查更新');
  await expect(page.getByRole('alertdialog')).toBeVisible();
  await late;
  await phone.answer('退出');
  await expect.poll(() => page.evaluate('browserDevice.exited')).toBe(true);
  // The question stays open after a required update is declined. A second one from the late reply
  // would make the count 2.
  await expect(page.getByRole('alertdialog')).toHaveCount(1);
});

test('the launcher shows the apps of the selected school and opens them', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('parent');
  // The apps of the first school come late, so that their reply can arrive after the user has
  // switched to another school.
  await phone.answerNext({ path: '/v1/application/getRoleAppTree/primary-parent-relation', delay: 1000 });
  await phone.tab('应用');
  await expect(page.locator('app-apps-page').getByText('加载中')).toBeVisible();
  const late = page.waitForResponse(/getRoleAppTree\/primary/);
  await phone.answerNext({
    path: '/v1/application/getRoleAppTree/middle-parent-relation',
    body: ok([
      {
        id: '1',
        children: [
          {
            id: '2',
            name: '服务',
            apps: [
              { id: 'a', name: '图书', bundleId: 'x', frontUrl: 'NoSuchPage' },
              { id: 'b', name: '自己', bundleId: 'y', frontUrl: `${phone.gateway.url}/index.html` },
              { id: 'c', name: '评价', bundleId: 'evaluation', frontUrl: 'HomePage' },
              { id: 'd', name: '首页', bundleId: 'z', frontUrl: 'HomePage' },
              { id: 'e', name: '食谱', bundleId: 'w', frontUrl: null },
            ],
          },
        ],
      },
    ]),
  });
  // The code of a disabled area is refused, but still selects the area's school.
  await phone.scan('quillon:area:middle-area-27');
  await phone.answer('确定');
  // The checks below count only after this reply, because it must not replace the apps of the
  // school selected since.
  await late;
  await expect(page.getByRole('heading', { name: '云溪市第三中学' })).toBeVisible();
  await expect(page.getByRole('button', { name: '图书' })).toBeVisible();
  // `HomePage` opens for 首页 below, so this app is hidden because of its bundle id and not because
  // of its page.
  await expect(page.getByText('评价')).toBeHidden();
  // None of the three can be opened: the first names a page that doesn't exist, the second has an
  // address on the gateway itself and the third has no address.
  for (const name of ['图书', '自己', '食谱']) {
    await phone.tap(name);
    await phone.expectToast('抱歉：该应用暂时维护中');
    // The message is the same for the three apps, so a toast still on screen would pass for that
    // of the next app.
    await expect(page.getByRole('status')).toBeHidden();
  }
  await phone.tap('首页');
  await phone.expectPage('HomePage', {});
});

test('a scanned code opens a device, a report form or the records of an area', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('dispatcher');
  await phone.tab('应用');
  await expect(page.getByRole('button', { name: '隐患排查' })).toBeVisible();
  const record = { id: '7', areaId: 'primary-area-27', creator: { name: '林晓燕' }, area: { name: '后厨' } };
  // The second record is in another area and must be left out. Its area id, 'primary-area-2', is
  // also the beginning of 'primary-area-27', so a comparison by prefix would let it in.
  const dangers = ok({ rows: [record, { ...record, id: '8', areaId: 'primary-area-2' }] });

  await phone.answerNext({ path: '/v1/danger/search/todo', body: dangers });
  // A patrol has a list of areas, unlike a danger, which has one `areaId`. Both must be found by
  // the scanned area.
  const patrol = { id: '3', name: '食堂巡查', state: 'CREATED', area: [{ id: 'primary-area-27', name: '后厨' }] };
  await phone.answerNext({ path: '/v1/patrol/search/mine', body: ok({ rows: [patrol] }) });
  await phone.scan('quillon:area:primary-area-27');
  // The app fills these fields itself, taking the names out of the nested `creator` and `area`.
  const shown = { showType: '隐患上报', showTypeId: 'danger', showCreateName: '林晓燕', showAreaName: '后厨' };
  await phone.expectPage('UserTaskPage', {
    data: { area: { codeSupport: 'danger,patrol' }, list: [{ id: '7', ...shown }, { id: '3' }] },
  });
  // Patrols can't be taken back, and neither can dangers without a state.
  await expect(phone.front.getByText('食堂巡查')).toBeVisible();
  await expect(phone.front.getByRole('button', { name: '撤销上报' })).toHaveCount(0);

  // When the user returns from the report form, the page loads its records again. The patrols fail to load, so the
  // earlier patrol stays.
  await phone.open('DangerReportPage');
  await phone.answerNext({
    path: '/v1/danger/search/todo',
    body: ok({ rows: [{ id: '9', areaId: 'primary-area-27', description: '地面湿滑', creator: null }] }),
  });
  await phone.answerNext({ path: '/v1/patrol/search/mine', status: 500 });
  await phone.device('back');
  // Danger 9 takes the place of danger 7, and its missing creator is shown as 游客.
  await expect(phone.front.locator('app-report-row')).toHaveText([/地面湿滑.*上报人：游客/, /食堂巡查/]);
  await phone.expectToast('加载失败：网络连接失败，请重试');

  // If all searches fail, the report form opens.
  await phone.device('back');
  for (const path of ['/v1/danger/search/todo', '/v1/patrol/search/mine']) await phone.answerNext({ path, drop: true });
  await phone.scan('quillon:area:primary-area-27');
  await phone.expectPage('DangerReportPage', { area: { id: 'primary-area-27', name: '后厨' } });

  await phone.device('back');
  // The repair belongs to the scanned unit, so its id '5' is passed on as `taskId` together with
  // the equipment.
  const repairs = ok({ rows: [{ id: '5', equipmentId: 'primary-device-1-1' }] });
  await phone.answerNext({ path: '/v1/repair/search/todo', body: repairs });
  await phone.scan('quillon:equipment:primary-device-1-1');
  await phone.expectPage('EquipmentDetailPage', {
    id: 'primary-device-1-1',
    taskId: '5',
    equipment: { code: 'MH-001' },
  });
});

test('an unsupported code keeps the selected school; a scanned area opens a form the user has permission for', async ({
  phone,
}) => {
  const { page } = phone;
  await phone.signIn('parent');
  await phone.tab('应用');
  for (const [code, answer] of [
    ['quillon:report:middle', '不支持扫此类型二维码，再试试吧'],
    ['quillon:area:nursery-area-1', '不支持扫此类型二维码'],
    ['https://example.com/', '不支持扫此类型二维码'],
  ] as const) {
    await phone.scan(code);
    // The match is exact, because the shorter message is also the beginning of the longer one.
    await expect(page.getByText(answer, { exact: true })).toBeVisible();
    await phone.answer('确定');
  }
  // The scan's own request fails here, which must leave the selected school alone just as the
  // unsupported codes do.
  await phone.answerNext({ path: '/v1/profile/qrscan', drop: true });
  await phone.scan('quillon:area:primary-area-3');
  await phone.answer('确定', '网络连接失败，请重试');
  await expect(page.getByRole('heading', { name: '临江区实验小学' })).toBeVisible();
  // The area accepts every kind of report, but a parent may only report bullying.
  await phone.scan('quillon:area:primary-area-3');
  await phone.expectPage('BullyingAddPage', { area: { id: 'primary-area-3' } });
});

test('a web app sets its title, and the back key first goes back inside it', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('dispatcher');
  await phone.openApp('知识竞赛', '警务与宣教');
  const frame = page.frameLocator('iframe');
  await frame.getByRole('link', { name: '上报给学校' }).tap();
  const title = phone.front.locator('h1');
  await expect(title).toHaveText('答题结果');
  // This message comes from the app's own window and not from the frame. It must neither change
  // the title nor close the page, although it asks for both.
  await page.evaluate(() => window.postMessage({ title: '别人', isClose: true }, '*'));
  await phone.device('back');
  // The first press of the back key leads from the result to the web app's earlier page, and the
  // title follows. The second press closes the web app.
  await expect(title).toHaveText('知识竞赛');
  await phone.device('back');
  await expect(page.getByRole('tablist').last()).toBeVisible();
  await expect(page.locator('iframe')).toHaveCount(0);

  // A web app that can't go back any further is closed.
  await phone.open('BrowserPage', { browser: { title: '', link: `${phone.gateway.pagesUrl}/webapp/result.html` } });
  await expect(title).toHaveText('答题结果');
  await phone.device('back');
  await expect(page.locator('iframe')).toHaveCount(0);
});

test('a notification opens its record in its school; if the app has no page for it, the selected school stays', async ({
  phone,
}) => {
  const { page } = phone;
  await phone.start();
  await expect(page.getByLabel('手机号')).toBeVisible();
  // Nothing opens if the user isn't signed in.
  await phone.tapNotification('danger', '1');
  await phone.signIn('supervisor');
  await phone.tab('应用');
  const school = (name: string) => page.locator('app-apps-page').getByRole('heading', { name });
  // The notification is for the school 'middle', but there is no page for its app, so the school
  // must not change.
  await phone.tapNotification('evaluation', '3', 'middle');
  await phone.expectToast('暂无该应用');
  await expect(school('临江区实验小学')).toBeVisible();
  // Here the record has a page, so its school is selected too, and it stays selected after the
  // record is closed.
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await expect(phone.front.getByText('窗户限位器失灵')).toBeVisible();
  await phone.device('back');
  await expect(school('云溪市第三中学')).toBeVisible();
  // Some notifications open a list instead of a record.
  for (const [app, id, name, params] of [
    ['dispute', 'dispute-5', 'DisputeDetailPage', { id: 'dispute-5' }],
    ['patrol', 'Week', 'PatrolListPage', { type: 'Week', activeState: 'NEW', school: false }],
    ['patrol', '12', 'PatrolDetailPage', { id: '12' }],
    ['patrol', '13', 'PatrolDetailPage', { id: '13' }],
    ['danger', -1, 'NotificationPage', {}],
  ] as const) {
    // The word 'Week' as an id opens the list of patrols with this word as its type, and -1 opens
    // the list of notifications. Patrols 12 and 13 follow each other directly, so the second must
    // not be taken for the page already shown.
    await phone.tapNotification(app, id);
    await phone.expectPage(name, params);
  }
  // After quick taps on two notifications, the record of the second is on top. Each record loads from its own school.
  await Promise.all([
    phone.tapNotification('danger', 'danger-12', 'middle'),
    phone.tapNotification('danger', 'danger-4'),
  ]);
  await expect(phone.front.getByText('伸缩门轨道翘起')).toBeVisible();
  await phone.device('back');
  // The first record is still open below the second, so the two taps gave two pages, in the order
  // of the taps.
  await expect(phone.front.getByText('窗户限位器失灵')).toBeVisible();
});

test('an unfinished report stays open below tapped notifications and is sent to its own school', async ({ phone }) => {
  // `front` is a locator, so it is looked up at each use and follows the page on top.
  const { front } = phone;
  await phone.signIn('supervisor');
  await phone.open('DangerReportPage');
  await front.getByLabel('隐患文字描述').fill('跑道边的井盖松动');

  // A notification opens a record above the picker, which stays open.
  await phone.tap('隐患区域');
  await expect(front.getByRole('searchbox')).toBeVisible();
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await phone.tap('历史记录');
  await phone.expectPage('DangerHistoryPage', { id: 'danger-12' });
  await phone.device('back');
  await phone.expectPage('DangerDetailPage', { id: 'danger-12' });
  await phone.device('back');
  // The search box can be filled only if the picker is in front again, after the history and the
  // record above it were closed.
  await front.getByRole('searchbox').fill('田径场');
  await front.getByRole('checkbox', { name: '田径场' }).check();
  await phone.tap('确定');

  // A notification about the shown record opens no second page.
  for (const id of ['danger-12', 'danger-12', 'danger-13']) {
    await phone.tapNotification('danger', id, 'middle');
    await phone.expectPage('DangerDetailPage', { id });
  }
  // Danger 12 was tapped twice but opened once: one step back from danger 13 shows it, and the
  // next step shows the form.
  await phone.device('back');
  await phone.expectPage('DangerDetailPage', { id: 'danger-12' });
  await phone.device('back');
  // The tapped notifications were for another school than the one in which the form was opened.
  // The report has to keep its own school, along with the text and area entered before.
  await submit(phone);
});
