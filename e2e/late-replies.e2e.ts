/*
 * Puts the app into awkward timing on purpose: delayed or blocked replies, doubled taps, and the
 * back key pressed while something is pending. Most cases follow one pattern, in which a reply is
 * held back, the user acts in the meantime, and the test then waits for the reply and checks that
 * it no longer has an effect. Listeners and prepared replies must therefore be set up before the
 * reply can arrive. Where the absence of something is asserted, a short pause comes first, because
 * such a check would otherwise pass before the late effect could show.
 */
import { expect, test, type Phone } from './app.ts';
import { attach, pickDangerArea, select, submit, tapQuickly } from './steps.ts';

/* Late replies and uploads, quick second taps, and pages that the user leaves during a request. */

const RIGHT = '/v1/domain/user/validatePermission';
const VERSION = '/v1/distribution/ANDROID/version/latest';
const POLICY = '/v1/privacy/policy/version';
/**
 * Searches the whole page rather than `front`, so a second form stacked over or under another is
 * counted too.
 */
const form = ({ page }: Phone) => page.locator('app-record-report-page');

test('two quick taps open only one report form, and none opens if the user hides the cover', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  const report = front.getByRole('button', { name: '手动上报' });
  await tapQuickly(report);
  await expect(form(phone)).toHaveCount(1);
  await phone.device('back');
  await expect(form(phone)).toHaveCount(0);

  // Whether the late reply grants or refuses the right, it must change nothing once the cover is
  // hidden: no form opens and no message appears.
  for (const data of [true, false]) {
    await phone.answerNext({ path: RIGHT, body: { status: 0, data }, delay: 1000 });
    // Starts listening before the tap, so the reply can't slip past.
    const answered = page.waitForResponse(/validatePermission/);
    await report.tap();
    await expect(page.getByText('加载中', { exact: true })).toBeVisible();
    await phone.device('back');
    await answered;
    // Gives a form opened by the late reply time to appear; without it, the count of zero would
    // pass too early.
    await page.waitForTimeout(300);
    await expect(form(phone)).toHaveCount(0);
    await expect(page.getByRole('status')).toBeHidden();
  }
});

test('the form for a report opens without a connection', async ({ phone }) => {
  const { page } = phone;
  const rights = page.waitForResponse(/findDomainUserPerms/);
  await phone.signIn('teacher');
  // The rights must have arrived before the check is blocked, since the form is expected to open
  // without that check.
  await rights;
  await page.route(/validatePermission/, (route) => route.abort());
  await phone.open('DangerListPage');
  await phone.tap('手动上报');
  await expect(form(phone)).toBeVisible();
});

test('hiding the cover after scanning another school’s area cancels the scan and restores the previous school', async ({
  phone,
}) => {
  const { page } = phone;
  await phone.signIn('supervisor');
  await phone.answerNext({ path: '/v1/area/middle-area-3/readByIdentity', delay: 1500 });
  await phone.scan('quillon:area:middle-area-3');
  // The reply is held back for 1.5 seconds, so listening still begins in time after the scan.
  const answered = page.waitForResponse(/readByIdentity/);
  // The school changes before the area has been read. That is why hiding the cover has to undo the
  // change and not merely drop the reply.
  await expect(page.getByRole('heading', { name: '云溪市第三中学' })).toBeVisible();
  await phone.device('back');
  await answered;
  await expect(page.getByRole('heading', { name: '临江区实验小学' })).toBeVisible();
  await expect(form(phone)).toHaveCount(0);
});

test('leaving a report that is being submitted asks for confirmation', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  await phone.tap('手动上报');
  await front.getByLabel('隐患文字描述').fill('跑道边的井盖松动');
  await pickDangerArea(phone, '田径场');
  const question = page.getByText('内容还没有提交，确定离开？');

  await phone.tap(/^提交$/);
  // The request goes on behind the question. When it succeeds, the question and the form must both
  // close without an answer from the user.
  await phone.device('back');
  await expect(question).toBeVisible();
  await phone.expectToast('提交成功');
  await expect(question).toBeHidden();
  await expect(form(phone)).toHaveCount(0);
  await expect(front.getByRole('button', { name: '跑道边的井盖松动' })).toBeVisible();

  // If the user leaves while a photo is being uploaded, no report is sent.
  const uploads = Promise.withResolvers<void>();
  // Holds uploads until `uploads.resolve()` below, so the form is certain to be still uploading
  // when the user leaves.
  await page.route(/\/storage\//, async (route) => {
    await uploads.promise;
    await route.continue();
  });
  await phone.tap('手动上报');
  await attach(phone, 'a.png');
  await front.getByLabel('隐患文字描述').fill('第二份');
  await pickDangerArea(phone, '田径场');
  await phone.tap(/^提交$/);
  await expect(page.getByText('上传中')).toBeVisible();
  await phone.device('back');
  await phone.device('back');
  await expect(question).toBeVisible();
  await phone.answer('确定');
  await expect(form(phone)).toHaveCount(0);
  uploads.resolve();
  await page.waitForTimeout(500);
  // The one request belongs to the first report of this test. Half a second after the upload was
  // released, the second must still not have been sent.
  expect(await phone.requests('/v1/danger/create')).toHaveLength(1);
});

test('a report waits for a photo that the phone is still reading', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  await phone.tap('手动上报');
  await front.getByLabel('隐患文字描述').fill('围栏倒了');
  await pickDangerArea(phone, '田径场');
  // Slows down the decoding of images by 2.5 seconds and then calls the original function, kept in
  // `read`. It has to be replaced before the photo is picked.
  await page.evaluate(() => {
    const read = createImageBitmap;
    window.createImageBitmap = async (...of: unknown[]) => {
      await new Promise((resolve) => setTimeout(resolve, 2500));
      return read(...(of as Parameters<typeof read>));
    };
  });
  await phone.device('pick', [{ name: 'a.png', type: 'image/png', base64: 'AAAA' }]);
  await select(phone, '添加图片', '拍照');
  await submit(phone);
  const [sent] = await phone.requests('/v1/danger/create');
  // The submission began while the photo was still being read, so a file name in `images` shows
  // that the report waited for it.
  expect(sent?.body.images).toContain('.png');
});

test('tapping an alarm notification updates the open list instead of opening a second', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await phone.open('NotificationPage');
  // Waits until the first list has loaded. Otherwise its own search could use up the reply
  // prepared below.
  await expect(front.getByRole('button').nth(1)).toBeVisible();
  const alarm = { recordId: '5', appBundleId: 'alarmNotify', message: '东门有人持刀', domain: 'primary' };
  await phone.answerNext({ path: '/v1/notification/search', body: { status: 0, data: { rows: [alarm], total: 1 } } });
  await phone.device('push', 'notificationOpened', { dataType: 'APP', ...alarm });
  await expect(front.getByText('东门有人持刀')).toBeVisible();
  // The list must have been reloaded in place: the new alarm is visible, yet there is still one
  // page.
  await expect(page.locator('app-notification-page')).toHaveCount(1);
});

test('a tapped notification opens only after the user accepts a new policy and answers the update question', async ({
  phone,
}) => {
  const { page } = phone;
  await phone.signIn('teacher');
  const release = { version: '9', downloadUrl: `${phone.gateway.pagesUrl}/campus.apk` };
  // Both replies are prepared after signing in, because `start` below launches the app again and
  // makes it ask anew.
  await phone.answerNext({ path: VERSION, body: { status: 0, data: release } });
  // The delay lets the version reply come first, so the question about the update is already
  // waiting when the policy appears.
  await phone.answerNext({ path: POLICY, body: { status: 0, data: { version: '2' } }, delay: 500 });
  await phone.start();
  const policy = page.getByRole('heading', { name: '隐私政策更新提醒' });
  await expect(policy).toBeVisible();
  await phone.device('push', 'notificationOpened', { dataType: 'APP', appBundleId: 'danger', recordId: 'danger-4' });
  // The back key closes the app, not the policy.
  await phone.device('back');
  await expect.poll(() => page.evaluate('browserDevice.exited')).toBe(true);
  // Tests for presence instead of visibility, because the policy may cover the question.
  await expect(page.getByText('发现新版本9')).toBeAttached();
  await expect(page.locator('app-record-detail-page')).toHaveCount(0);
  await phone.tap(/^同意$/);
  // Declining the update is enough; the notification kept since the push must now open its record.
  await phone.answer('取消');
  await expect(page.getByText('伸缩门轨道翘起')).toBeVisible();
});
