/*
 * Follows pictures, clips, voice notes and documents from the picker or microphone to the storage
 * and back to the screen. The tests of uploads hold, fail or count requests to the storage and
 * then compare the report with what was really stored. They control the timing with routes and
 * promises, because uploads continue in the background while the form is used. Other tests cover
 * playing, the gestures of the gallery, and files that are downloaded only once.
 */
import { readFileSync } from 'node:fs';
import { CLIP, PICTURE, expect, test, type Phone } from './app.ts';
import { delayMicrophone, tapQuickly } from './steps.ts';

/**
 * Moves one or more fingers at the same time along straight lines. It speaks the DevTools
 * protocol, which needs Chromium, because Playwright's own touchscreen can only tap.
 */
async function slide({ page }: Phone, fingers: [from: [number, number], to: [number, number]][]) {
  const touch = await page.context().newCDPSession(page);
  // Gives the fingers' places after a share of the way: from 180 to 80, half the way is 130. The
  // `id` ties the points of successive events to the same finger.
  const at = (share: number) =>
    fingers.map(([from, to], id) => ({
      id,
      x: from[0] + (to[0] - from[0]) * share,
      y: from[1] + (to[1] - from[1]) * share,
    }));
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  for (let step = 1; step <= 16; step++) {
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step / 16) });
  }
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

const place = { id: 'primary-area-4', name: '102教室' };

test('files upload when picked, failed uploads can be repeated, and the report waits for all', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerListPage');
  await phone.open('DangerReportPage', { area: place });
  // The order here gives the tiles their numbers: the clip becomes 视频2 and the endless upload 图片3.
  // The PDF is refused and gets none.
  await phone.device('pick', [
    { name: '裂缝.png', type: 'image/png', base64: PICTURE },
    { name: '操场.MP4', type: 'video/mp4', base64: CLIP },
    { name: '没完没了.png', type: 'image/png', base64: PICTURE },
    { name: '说明.pdf', type: 'application/pdf', base64: btoa('%PDF-') },
  ]);
  let lost = true;
  await page.route('**/storage/public/mp4/**', async (route) => {
    if (!lost) return route.continue();
    // Fails late, so that the toast about this failure doesn't replace the toast about the PDF's format.
    await page.waitForTimeout(1000);
    await route.abort();
  });
  // The handler neither answers nor continues the request, so this upload stays pending until its
  // tile is deleted.
  await page.route(`**/${encodeURIComponent('没完没了')}*`, () => undefined);
  // A quick second tap doesn't open a second action sheet.
  await tapQuickly(page.getByRole('button', { name: '添加图片/视频' }));
  await phone.answer('从相册选取');
  await phone.expectToast('不支持该文件格式');

  const clip = front.getByRole('button', { name: '视频2', exact: true });
  await expect(clip).toHaveText('上传失败');
  // A missing field is reported without waiting for the uploads.
  await phone.tap('提交');
  await phone.expectToast('请填写隐患内容');
  await front.getByLabel('隐患文字描述').fill('墙上有裂缝');
  // The old toast has to disappear first, so that a later check can't mistake it for a new one.
  await expect(page.getByRole('status')).toBeHidden();
  await phone.tap('提交');
  await expect(page.getByText('上传中')).toBeVisible();
  // This only hides the cover. The report still waits for the third file, whose upload never ends.
  await phone.device('back');
  // Deleting the pending file ends the wait. The report still isn't sent, because the clip's
  // upload has failed, and the user is told so.
  await phone.tap('删除图片3');
  await phone.expectToast('有附件未上传成功，请重试或删除');

  lost = false;
  // On a failed tile a tap repeats the upload. Once the text is gone, the same tap plays the clip.
  await clip.tap();
  await expect(clip).toHaveText('');
  await clip.tap();
  await expect
    .poll(() => page.locator('app-video-modal-page video').evaluate((video) => (video as HTMLVideoElement).currentTime))
    .toBeGreaterThan(0.6);
  await phone.device('back');

  await expect(page.getByRole('status')).toBeHidden();
  await phone.tap('提交');
  await phone.expectToast('提交成功');
  // The user goes back before the form closes by itself. Only one page may close.
  await phone.device('back');
  const [report] = await phone.requests('/v1/danger/create');
  const sent = report!.body.images.split(',') as string[];
  const stored = await Promise.all(sent.map(async (address) => (await fetch(address)).arrayBuffer()));
  // Comparing the bytes shows that the addresses keep the order of picking, and that the deleted
  // and the refused file are absent.
  expect(stored.map((bytes) => Buffer.from(bytes).toString('base64'))).toEqual([PICTURE, CLIP]);
  // Gives the form time to close by itself. If it closed a second page, the list would no longer
  // be in front.
  await page.waitForTimeout(1200);
  await phone.expectPage('DangerListPage', {});
});

// A clip one byte larger than the part size is sent in two parts, the second holding a single
// byte.
for (const [storage, partSize] of [
  ['usual', 9 * 1024 * 1024],
  ['fallback', 256 * 1024],
] as const) {
  test(`on the ${storage} storage, an upload continues after a failure, and stops if its file is deleted`, async ({
    phone,
  }) => {
    // The large parts of the usual storage take several seconds each on a busy machine.
    test.slow();
    const { front, page } = phone;
    await phone.signIn('teacher');
    const toGateway = await phone.redirectCloudStorage();
    // Without its configuration the usual storage can't be used, which makes the app turn to the
    // other one.
    if (storage === 'fallback')
      await page.route('**/v1/oss/encrypt/config*', (route) => route.fulfill({ status: 503 }));
    await phone.open('DangerReportPage', { area: place });

    /** One text per request, except DELETE: the content type for the start, the number of a part, or "end". */
    const sent: string[] = [];
    let uploadUrl = '';
    // Must be registered before the upload starts, or the end of the first part could be missed.
    const first = page.waitForEvent('requestfinished', (request) => request.url().includes('partNumber=1&'));
    const secondClipMayContinue = Promise.withResolvers<void>();
    let failuresLeft = 2;
    await page.route(/\/public\/mp4\/.*\?/, async (route) => {
      const request = route.request();
      const { searchParams } = new URL(request.url());
      const number = searchParams.get('partNumber');
      if (request.method() !== 'DELETE') {
        // A part is recorded by its number. Without one, the parameter `uploads` marks the start,
        // and what remains is the end.
        sent.push(number ?? (searchParams.has('uploads') ? request.headers()['content-type']! : 'end'));
      }
      // The request is recorded above before it is held here. The later comparison of lengths
      // relies on that.
      if (request.url().includes('second')) await secondClipMayContinue.promise;
      if (number !== '2' || !failuresLeft) return route.fallback();
      failuresLeft--;
      uploadUrl = request.url();
      // The second part fails only after the first is complete, so that a retry has a finished
      // part to build on.
      await first;
      await route.abort();
    });
    const attachClip = async (name: string) => {
      const base64 = Buffer.alloc(partSize + 1, 7).toString('base64');
      await phone.device('pick', [{ name, type: 'video/mp4', base64 }]);
      await phone.tap('添加图片/视频');
      await phone.answer('视频');
    };

    const clip = front.getByRole('button', { name: '视频1', exact: true });
    const expectState = (text: string) => expect(clip).toHaveText(text, { timeout: 20_000 });
    await attachClip('操场&1.MP4');
    await expectState('上传失败');
    await clip.tap();
    // The tile already says 上传失败 from the first attempt. Waiting for the second failure keeps the
    // next check from passing too early.
    await expect.poll(() => failuresLeft).toBe(0);
    await expectState('上传失败');
    // The retry sends part 2 alone, since part 1 is already stored.
    expect(sent).toEqual(['video/mp4', '1', '2', '2']);
    // Discards the received parts, so that the upload must start again.
    await fetch(toGateway(uploadUrl), { method: 'DELETE' });
    await clip.tap();
    await expectState('');
    // The app first tries to continue with part 2. As the received parts are gone, it then starts
    // over and sends both parts and the end.
    expect(sent.slice(4)).toEqual(['2', 'video/mp4', '1', '2', 'end']);

    await attachClip('second.mp4');
    // The first clip took nine requests, four and then five. A tenth therefore belongs to the
    // second clip, which is now held.
    await expect.poll(() => sent.length).toBeGreaterThan(9);
    // The form is checked again after the wait for uploads, because the user can clear a field meanwhile.
    await front.getByLabel('隐患文字描述').fill('墙上有裂缝');
    await phone.tap('提交');
    await expect(page.getByText('上传中')).toBeVisible();
    await phone.device('back');
    await front.getByLabel('隐患文字描述').fill('');
    await phone.tap('删除视频2');
    await phone.expectToast('请填写隐患内容');
    const { length } = sent;
    secondClipMayContinue.resolve();
    await front.getByLabel('隐患文字描述').fill('墙上有裂缝');
    await phone.tap('提交');
    await phone.expectToast('提交成功');
    // Nothing was sent after the clip had been deleted, although its held request was released.
    expect(sent).toHaveLength(length);
    const [report] = await phone.requests('/v1/danger/create');
    expect(toGateway(report!.body.images)).toBe(toGateway(uploadUrl.split('?')[0]!));
    // The full size proves that both parts were joined, including the last byte.
    expect((await (await fetch(toGateway(report!.body.images))).bytes()).length).toBe(partSize + 1);
  });
}

test("an iPhone's clip is converted to a format that every phone plays", async ({ phone }) => {
  const { page } = phone;
  const clip = readFileSync(new URL('clip.mov', import.meta.url));
  await phone.signIn('teacher');
  await phone.open('DangerReportPage', { area: place });
  await phone.device('pick', [{ name: '操场.MOV', type: 'video/quicktime', base64: clip.toString('base64') }]);
  await phone.tap('添加图片/视频');
  await phone.answer('视频');
  const tile = phone.front.getByRole('button', { name: '视频1', exact: true });
  await expect(tile).toHaveText('');
  await tile.tap();
  const video = page.locator('app-video-modal-page video');
  // The size 48 by 64 is taller than wide, so a clip whose rotation was ignored would fail here.
  const shown = () => video.evaluate((video: HTMLVideoElement) => [video.videoWidth, video.videoHeight, video.ended]);
  // The clip is upright and has played to its end.
  await expect.poll(shown).toEqual([48, 64, true]);
  const address = (await video.evaluate((video: HTMLVideoElement) => video.currentSrc)) as string;
  expect(decodeURI(address)).toMatch(/操场_\d+\.mp4/);
  const stored = Buffer.from(await (await fetch(address)).arrayBuffer());
  // Bytes 4 to 12 of such a file hold the box type `ftyp` and the main brand. The brand changes
  // from QuickTime to `isom`, so the file was converted and not just renamed.
  expect([clip, stored].map((bytes) => bytes.toString('latin1', 4, 12))).toEqual(['ftypqt  ', 'ftypisom']);
});

/**
 * Shows a prepared record whose pictures are one text of addresses joined by commas, as in a
 * report.
 */
async function openDanger(phone: Phone, ...images: string[]): Promise<void> {
  const record = { id: '1', state: 'COMPLETED', description: '裂缝', domain: 'primary', createTime: 1e12 };
  const data = { ...record, images: images.join() };
  await phone.answerNext({ path: '/v1/danger/1/read', body: { status: 0, data } });
  await phone.open('DangerDetailPage', { id: '1' });
}

test('a clip that the phone can’t decode is loaded only once for its thumbnail', async ({ phone }) => {
  const { gateway, page } = phone;
  await phone.signIn('teacher');
  let loads = 0;
  await page.route('**/storage/clip/**', (route) => {
    loads++;
    // Sound in place of the clip gives the video element no picture to make a thumbnail from.
    return route.continue({ url: `${gateway.url}/storage/voice.wav` });
  });
  await openDanger(phone, `${gateway.url}/storage/clip/a.mp4`);
  // First the app requests a cover picture from the storage. This fails, so the app then loads the clip itself.
  await expect.poll(() => loads).toBe(2);
  // Leaves time for a third load, which would mean that the app keeps trying a clip it can't show.
  await page.waitForTimeout(500);
  expect(loads).toBe(2);
});

test('an enlarged picture can be moved without showing the next; a drag downwards closes the gallery', async ({
  phone,
}) => {
  await phone.signIn('teacher');
  const photo = (name: string) => `${phone.gateway.url}/storage/photo/${name}.jpg`;
  const clip = `${phone.gateway.url}/storage/clip/a.mp4`;
  await openDanger(phone, photo('一'), clip, photo('二'), photo('三'));
  await phone.tap('图片3');
  const gallery = phone.page.locator('app-galler-modal-page');
  // 图片3 is the third attachment but the second `img`, because the clip between the photos isn't
  // one.
  const second = gallery.locator('img').nth(1);
  await expect(second).toBeInViewport();

  // Two fingers move from 30 to 230 pixels apart. That is more than seven times the distance, so
  // the scale is stopped by its maximum.
  await slide(phone, [
    [
      [180, 420],
      [80, 420],
    ],
    [
      [210, 420],
      [310, 420],
    ],
  ]);
  // This photo's maximum scale.
  await expect(second).toHaveCSS('transform', /^matrix\(1\.57/);
  // The same drag is used twice. Here it only moves the enlarged photo, and after the double tap
  // has reset the scale it turns to the next one.
  await slide(phone, [
    [
      [300, 420],
      [40, 420],
    ],
  ]);
  await expect(gallery.locator('img').nth(2)).not.toBeInViewport();

  await phone.page.touchscreen.tap(200, 420);
  await phone.page.touchscreen.tap(200, 420);
  await expect(second).toHaveCSS('transform', 'matrix(1, 0, 0, 1, 0, 0)');
  await slide(phone, [
    [
      [300, 420],
      [40, 420],
    ],
  ]);
  await expect(gallery.locator('img').nth(2)).toBeInViewport({ ratio: 0.9 });
  await slide(phone, [
    [
      [200, 300],
      [200, 600],
    ],
  ]);
  await expect(gallery).toHaveCount(0);
});

test('a voice note of up to a minute is recorded by holding the button, played and deleted', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('teacher');
  await phone.open('DangerReportPage', { area: place });
  const button = page.getByRole('button', { name: '按住说话' });
  await delayMicrophone(phone, 200);
  // Holds the button for `time` after the recording has begun. The delayed microphone makes that
  // wait necessary, and `end` can replace the release by another way of stopping.
  const hold = async (time: number, end = () => page.mouse.up()) => {
    await button.hover();
    await page.mouse.down();
    await expect(page.getByText('请说话...')).toBeVisible();
    await page.waitForTimeout(time);
    await end();
    await expect(page.getByText('请说话...')).toBeHidden();
  };
  await hold(0);
  await phone.expectToast('说话时间太短');

  // The first upload of the note fails, which is what brings up the button for repeating it.
  await phone.answerNext({ path: '/v1/oss/upload', status: 500 });
  // A short tap on the button doesn't disturb the recording after it.
  await button.hover();
  await page.mouse.down();
  await page.mouse.up();
  // Locking the phone ends the recording and keeps it.
  await hold(2100, () => phone.leaveApp());
  // The mouse button is still down after the phone was locked. It must be released before the next
  // press.
  await page.mouse.up();
  await phone.tap('重新上传录音');
  await expect(page.getByText('02〞')).toBeVisible();

  await phone.tap('播放语音');
  await expect(page.getByRole('button', { name: '停止播放' })).toBeVisible();
  // The button changes back when the note has ended.
  await expect(page.getByRole('button', { name: '播放语音' })).toBeVisible();
  await phone.tap('删除语音');

  // After a minute, the recording ends although the button is still held.
  await page.clock.install();
  // The fake clock runs through a minute at once. The mouse is never released here, so only the
  // time limit can end the recording.
  await hold(0, () => page.clock.runFor(60_000));
  await expect(page.getByText('60〞')).toBeVisible();
});

test('attachments with the same name are stored as two files, and each is downloaded once', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('teacher');
  const open = (id: string, title: string) =>
    phone.open('FileDownloadPage', {
      data: { id, fileName: '检查表.xlsx', fileUrl: `${phone.gateway.url}/storage/document/${title}.xlsx` },
    });
  // Two documents share a file name, and the third round opens the first one again.
  for (const [id, title] of [
    ['1', '一号楼'],
    ['2', '二号楼'],
    ['1', '一号楼'],
  ] as const) {
    await open(id, title);
    await expect(phone.front.getByText('文件已下载')).toBeVisible();
    // The wait starts before the tap, because the download could begin before a later wait is set
    // up.
    const download = page.waitForEvent('download');
    await phone.tap('打开文件');
    // The second file gets a number in its name, so it can't replace the first. The number must
    // not appear when the first is opened again.
    expect((await download).suggestedFilename()).toBe(id === '1' ? '检查表.xlsx' : '检查表(2).xlsx');
    await phone.device('back');
  }
  // Opened twice but requested once: the third round used the copy that was already there.
  expect(await phone.requests('/document/一号楼.xlsx')).toHaveLength(1);
});
