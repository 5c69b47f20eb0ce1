/*
 * Browser tests for a police patrol from the scanned code through its log to the sign-off, mostly
 * under bad network conditions. The constants name a position code that is accepted, a sample text
 * and the sign-off path of an existing patrol. Two ways of failing are kept apart: with drop the
 * sign-off doesn't take effect, while with lose it does and only the reply goes missing. Tests
 * compare what the page shows with the recorded requests or with the server's own record, which
 * newestSignIn reads.
 */
import { expect, test, type Phone } from './app.ts';
import { attach, recordVoice } from './steps.ts';

const POSITION = 'quillon:report:primary';
const TEXT = '早高峰护学，秩序良好';
const SIGN_OFF = '/v1/sigin/log/patrolSignOff/police-sign-1';

/**
 * Repeats the first recorded request for the patrol list from Node, with the same token, and
 * returns the first record of the reply. It therefore shows what the server holds now and not what
 * the page shows. The patrol list must have been opened before, or there is no request to repeat.
 */
async function newestSignIn(phone: Phone) {
  const [request] = await phone.requests('/v1/appapi/policepatrollog/page');
  const reply = await fetch(new URL(request!.url, phone.gateway.url), {
    headers: { token: request!.headers['token']! },
  });
  return (await reply.json()).result.records[0];
}

test('a scan begins a patrol, drafts of its log are kept, and a failed sign-off can be repeated', async ({ phone }) => {
  // Triples the timeout for this long scenario.
  test.slow();
  const { front } = phone;
  await phone.signIn('police');
  await phone.open('PoliceSigninPage');
  await phone.scan(POSITION, '扫码签到');
  await expect(front.getByRole('heading', { name: '签到成功' })).toBeVisible();
  // The log opens by itself after the success page. exact keeps longer headings that contain the
  // same words from matching.
  await expect(front.getByRole('heading', { name: '巡查记录', exact: true })).toBeVisible();

  // Numbering runs across photos and videos, so two photos and one video become 图片1, 图片2 and 视频3.
  await front.getByLabel('巡查情况').fill(TEXT);
  await attach(phone, '南大门.png', '操场.png', '护学.mp4');
  // Each new tile moves the button for voice notes, so all tiles must be shown first.
  await expect(front.getByRole('button', { name: '视频3', exact: true })).toBeVisible();
  // The user leaves during the upload of the voice note, which is saved anyway.
  await phone.answerNext({ path: '/v1/oss/upload', delay: 1500 });
  await recordVoice(phone);
  await phone.device('back');
  await phone.answer('保留', '将此次编辑保留？');

  await expect(front.getByRole('article').first()).toContainText('巡查中');
  await phone.tap(/^巡查记录/);
  // A locator is resolved at each use, so it also finds the day after the sign-off, further down.
  const today = front.getByRole('button', { pressed: true }).last();
  await today.tap();
  await expect(front.getByLabel('巡查情况')).toHaveValue(TEXT);
  await expect(front.getByRole('button', { name: '视频3', exact: true })).toBeVisible();
  await phone.tap('播放语音');
  await phone.tap('删除图片2');
  await phone.answer('确定', '确认删除附件？');
  await phone.tap('删除语音');
  await phone.answerNext({ path: '/v1/oss/upload', delay: 1500 });
  await recordVoice(phone);
  // The log is emptied while the sign-off waits for the voice note.
  await phone.tap('完成巡查并签离');
  // The text was present when the button was tapped, so the question below appears only if the log
  // is checked again after the upload.
  await front.getByLabel('巡查情况').fill('');
  await phone.answer('确认', '请填写巡查情况');
  await front.getByLabel('巡查情况').fill(TEXT);

  // This patrol was created by the scan, so its id has to be read from the server before its
  // sign-off can be made to fail.
  const { id } = await newestSignIn(phone);
  await phone.answerNext({ path: `/v1/sigin/log/patrolSignOff/${id}`, drop: true });
  await phone.tap('完成巡查并签离');
  await phone.expectToast('网络连接失败，请重试');
  // The button keeps the focus after a failure, so the user can repeat the sign-off from there.
  await expect(front.getByRole('button', { name: '完成巡查并签离' })).toBeFocused();
  await phone.tap('完成巡查并签离');
  await phone.expectToast('保存成功');
  const record = await newestSignIn(phone);
  expect(record).toMatchObject({ signoutStatus: true, log: [{ pinsContent: TEXT }] });
  // Two photos, a video and a voice note were attached, then a photo and the voice note were
  // deleted and a new one recorded. One file of each type is left, and none is stored twice by the
  // repeated sign-off.
  expect(record.files.map(({ fileType }: { fileType: string }) => fileType)).toEqual(['0', '1', '2']);

  await today.tap();
  await expect(front.getByText('离岗：')).toBeVisible();
  // The first step back leaves the record for the calendar, the second the calendar for the list.
  await phone.device('back');
  await phone.device('back');
  await expect(front.getByRole('article').first()).toContainText(TEXT);
});

test('after lost replies, no file is sent again and the patrol isn’t signed off twice', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('police');
  await phone.open('PoliceSigninPage');
  await phone.tap('填写今日巡查记录');
  await attach(phone, '北门.png');
  // The patrol already has one photo, so the new one is number 2.
  await expect(front.getByRole('button', { name: '图片2', exact: true })).toBeVisible();
  const sent = () => phone.requests(SIGN_OFF);

  // Keeping the draft uses the same path as the sign-off, so this loses the reply to the saved
  // draft. The page stays open after the failure.
  await phone.answerNext({ path: SIGN_OFF, lose: true });
  await phone.device('back');
  await phone.answer('保留', '将此次编辑保留？');
  await phone.expectToast('网络连接失败，请重试');
  await front.getByLabel('巡查情况').fill(TEXT);
  await phone.answerNext({ path: SIGN_OFF, lose: true });
  await phone.tap('完成巡查并签离');
  // The toast from the first failure has the same text and might still be visible, so the second
  // request is awaited first.
  await expect.poll(async () => (await sent()).length).toBe(2);
  await phone.expectToast('网络连接失败，请重试');
  // toMatchObject requires arrays of equal length, so two empty objects mean exactly two files:
  // the new photo wasn't added a second time.
  expect(await newestSignIn(phone)).toMatchObject({
    signoutStatus: true,
    log: [{ pinsContent: TEXT }],
    files: [{}, {}],
  });

  await phone.tap('完成巡查并签离');
  await phone.expectToast('保存成功');
  await phone.device('back');
  await expect(front.getByRole('heading', { name: '校警巡查' })).toBeVisible();
  await expect(front.getByRole('article').first()).toContainText('已签离');
  // The third tap reported success without another sign-off request, because the patrol was
  // already signed off on the server.
  expect(await sent()).toHaveLength(2);
});

test('signing off keeps files that have no address, and a photo is shown whatever its address ends with', async ({
  phone,
}) => {
  const { front, page } = phone;
  await phone.signIn('police');
  // The real reply is fetched and only its list of files replaced. The photo's address no longer
  // ends with a file extension and its type is a number; the second entry has no address at all.
  await page.route(/getSignDetail/, async (route) => {
    const response = await route.fetch();
    const { data, ...envelope } = await response.json();
    const [photo] = data.files;
    const files = [
      { ...photo, fileType: 0, fileUrl: `${photo.fileUrl}?v=1` },
      { id: 'lost', fileType: '0' },
    ];
    await route.fulfill({ response, json: { ...envelope, data: { ...data, files } } });
  });
  await phone.open('PoliceSigninAddPage', { id: 'police-sign-1' });
  // The entry without an address gets no tile, yet the request below must neither delete it nor
  // send any file again.
  await expect(front.getByRole('button', { name: /^图片/ })).toHaveCount(1);
  await phone.tap('完成巡查并签离');
  await phone.expectToast('保存成功');
  const [sent] = await phone.requests(SIGN_OFF);
  expect(sent!.body).toMatchObject({ delFiles: '', file: [] });
});

test('text entered after a lost reply to the sign-off stays visible', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('police');
  await phone.open('PoliceSigninPage');
  await phone.tap('填写今日巡查记录');
  await phone.answerNext({ path: SIGN_OFF, lose: true });
  await phone.tap('完成巡查并签离');
  await phone.expectToast('网络连接失败，请重试');
  // The server has already signed the patrol off with the earlier text, so this change comes too
  // late to be saved.
  await front.getByLabel('巡查情况').fill(TEXT);
  await phone.tap('完成巡查并签离');
  await phone.answer('确认', '此次巡查已签离，之后的修改未能保存');
  await expect(front.getByRole('button', { name: '完成巡查并签离' })).toBeDisabled();
  await expect(front.getByLabel('巡查情况')).toHaveValue(TEXT);
  // Leaving asks nothing about the unsaved text, since a patrol that is signed off can't be edited
  // any more.
  await phone.device('back');
  await expect(front.getByRole('heading', { name: '校警巡查' })).toBeVisible();
});

test('patrol pages that open by themselves don’t cover a page opened meanwhile', async ({ phone }) => {
  const { front, page } = phone;
  const other = front.getByRole('heading', { name: /工作月报$/ });
  await phone.signIn('police');
  await phone.open('PoliceSigninPage');
  await phone.scan(POSITION, '扫码签到');
  await expect(front.getByRole('heading', { name: '签到成功' })).toBeVisible();
  await phone.open('PoliceWorkingRecordPage');
  // Gives the success page time for its automatic step to the log, which must not come up over the
  // reports.
  await page.waitForTimeout(3500);
  await expect(other).toBeVisible();
  await phone.device('back');

  // The reply that the patrol is signed off arrives after another page has opened.
  await phone.answerNext({ path: '/v1/sigin/getSignDetail/police-sign-2', delay: 500 });
  await phone.open('PoliceSigninAddPage', { id: 'police-sign-2' });
  await phone.open('PoliceWorkingRecordPage');
  // Waits longer than the delay of 500 ms, so the reply has arrived. Going back then shows the
  // record in place of the log that was opened.
  await page.waitForTimeout(1000);
  await expect(other).toBeVisible();
  await phone.device('back');
  await expect(front.getByRole('heading', { name: '巡查详情' })).toBeVisible();
});

test('only this school’s position codes begin a patrol; an empty log closes without a question', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('police');
  await phone.open('PoliceSigninPage');
  // The first code is for an area and not a position, the second for a position elsewhere. Each
  // has its own message.
  for (const [code, reason] of [
    ['quillon:area:primary-area-3', '签到失败，请使用官方的二维码'],
    ['quillon:report:middle', '签到失败，您不属于本区域用户'],
  ] as const) {
    await phone.scan(code, '扫码签到');
    await phone.answer('确认', reason);
  }
  await phone.scan('https://example.com', '扫码签到');
  await phone.expectToast('无法识别的二维码');
  // All three codes were turned down by the app itself, before any sign-in request.
  expect(await phone.requests('/v1/sigin/policeSign')).toHaveLength(0);

  await phone.answerNext({ path: '/v1/sigin/policeSign', body: { status: 500 } });
  await phone.scan(POSITION, '扫码签到');
  await phone.answer('确认', '签到失败，请重试');

  await phone.scan(POSITION, '扫码签到');
  await attach(phone, '北门.png');
  await expect(front.getByRole('button', { name: '图片1', exact: true })).toBeVisible();
  await phone.device('back');
  // After this the photo must not come back as a draft: the next log would then not be empty, and
  // leaving it would raise the question again.
  await phone.answer('不保留', '将此次编辑保留？');
  // An empty log closes without a question.
  await phone.scan(POSITION, '扫码签到');
  await expect(front.getByLabel('巡查情况')).toBeVisible();
  await phone.device('back');
  await expect(front.getByRole('heading', { name: '校警巡查' })).toBeVisible();
});
