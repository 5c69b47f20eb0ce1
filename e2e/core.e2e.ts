/*
 * Exercises the services behind the pages directly: picking and converting pictures, uploading,
 * downloading and loading permissions. The callbacks given to evaluate run inside the app's page,
 * so they get services by name there and can use values of the test only if these are passed as
 * arguments. Failures are produced with prepared replies and intercepted requests. For Android,
 * simulated plugins record their calls, so a test can check what was requested and also what
 * wasn't.
 */
import { readFile } from 'node:fs/promises';
import { simulateAndroid } from './native-phone.ts';
import { PICTURE, expect, test } from './app.ts';

/**
 * Differs from PICTURE, so that files exchanged with each other would be noticed.
 */
const BLUE = 'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGOQkzuBFTEMLQkAO79BAXNTPmcAAAAASUVORK5CYII=';

test('picked files are uploaded, and the returned addresses lead to them', async ({ phone }) => {
  await phone.signIn('teacher');
  await phone.device('pick', [
    { name: '东门,裂缝.PNG', type: 'image/png', base64: PICTURE },
    { name: 'b.png', type: 'image/png', base64: BLUE },
  ]);
  const addresses = await phone.page.evaluate(async () => {
    const files = await (await service('capture')).pickPhotos(9, 100);
    const upload = await service('upload');
    // prepareUpload returns a function, and the upload is awaited only through the second call.
    // The files go out together, while Promise.all keeps the addresses in the order of the files.
    return Promise.all(files.map((file: File) => upload.prepareUpload(file)())) as Promise<string[]>;
  });
  // The comma in the first name becomes an underscore. The suffix keeps its capitals, but the
  // folder is png for both files.
  expect(addresses.map(decodeURI)).toEqual([
    expect.stringMatching(/\/storage\/public\/png\/\d{8}\/东门_裂缝_\d+\.PNG$/),
    expect.stringMatching(/\/storage\/public\/png\/\d{8}\/b_\d+\.png$/),
  ]);
  const stored = await Promise.all(addresses.map(async (address) => (await fetch(address)).arrayBuffer()));
  expect(stored.map((bytes) => Buffer.from(bytes).toString('base64'))).toEqual([PICTURE, BLUE]);
});

test('files go to a fallback storage if the upload configuration can’t be loaded', async ({ phone }) => {
  await phone.signIn('teacher');
  const toGateway = await phone.redirectCloudStorage();
  // Every request for this file fails, including repeated ones, while the clip beside it is
  // unaffected.
  await phone.page.route('**/lost*', (route) => route.abort());
  await phone.answerNext({ path: '/v1/oss/encrypt/config', status: 503 });
  const clip = Buffer.alloc(300_000, 7).toString('base64');
  await phone.device('pick', [
    { name: 'lost.png', type: 'image/png', base64: PICTURE },
    { name: '巡查.mp4', type: 'video/mp4', base64: clip },
  ]);
  const addresses = await phone.page.evaluate(async () => {
    const files = await (await service('capture')).pickPhotos();
    const upload = await service('upload');
    await upload.loadOss();
    const store = (file: File) => upload.prepareUpload(file)() as Promise<string>;
    // The failure is caught for each file separately. Otherwise one lost file would reject the
    // whole Promise.all, and the address of the clip couldn't be checked.
    return Promise.all(files.map((file: File) => store(file).catch(() => 'lost'))) as Promise<string[]>;
  });
  expect(addresses.map(decodeURI)).toEqual([
    'lost',
    expect.stringMatching(/^https:\/\/storage\.oss-cn-hangzhou\.aliyuncs\.com\/public\/mp4\/\d{8}\/巡查_\d+\.mp4$/),
  ]);
  // The cloud address isn't reachable from the test, so it is mapped to the gateway, where the
  // bytes have really been stored.
  const stored = await fetch(toGateway(addresses[1]!));
  expect(Buffer.from(await stored.arrayBuffer()).toString('base64')).toBe(clip);

  // An upload after a failure requests the configuration again.
  const again = await phone.page.evaluate(
    async () => (await service('upload')).prepareUpload(new File(['7'], 'again.png'))() as Promise<string>,
  );
  expect(again).toMatch(`${phone.gateway.url}/storage/public/png/`);
});

test('an upload whose credentials expire continues with its missing parts', async ({ phone }) => {
  const { page } = phone;
  await phone.signIn('teacher');
  const toGateway = await phone.redirectCloudStorage();
  // Without the configuration, the app turns to temporary credentials for cloud storage, whose
  // expiry is the subject here.
  await page.route('**/v1/oss/encrypt/config*', (route) => route.fulfill({ status: 503 }));
  const credentials = { Bucket: 'storage', Region: 'oss-cn-hangzhou', AccessKeyID: 'a', AccessKeySecret: 'b' };
  // These credentials are valid for 60 seconds. The clock of the page is later set 120 seconds
  // ahead, which puts them a minute past their end without any waiting.
  const old = { ...credentials, SecurityToken: 'old', Expiration: Date.now() + 60_000 };
  await phone.answerNext({ path: '/v1/oss/sts', body: { code: 200, result: old } });
  // Registered before the upload starts, so that the event can't be missed. The "&" keeps part 10
  // and higher from matching.
  const first = page.waitForEvent('requestfinished', (request) => request.url().includes('partNumber=1&'));
  const sent: string[] = [];
  await page.route('**/*partNumber=*', async (route) => {
    const request = route.request();
    const [part] = /partNumber=\d/.exec(request.url())!;
    const token = request.headers()['x-oss-security-token'];
    sent.push(`${part} ${token}`);
    // The first part, and any part sent with new credentials, continues to the handlers registered
    // earlier. Only the second part with the old token is held and refused.
    if (part === 'partNumber=1' || token !== 'old') return route.fallback();
    // The refusal must not arrive while the first part is still under way, or it would depend on
    // timing whether that part is sent again.
    await first;
    await page.clock.setFixedTime(Date.now() + 120_000);
    return route.fulfill({ status: 403 });
  });
  const address = await page.evaluate(async () => {
    const clip = new File([new Uint8Array(300_000)], 'a.mp4');
    return (await service('upload')).prepareUpload(clip)() as Promise<string>;
  });
  // Part 1 goes out once. Part 2 is refused with the old token and repeated with the new one, so
  // the finished part isn't uploaded twice.
  expect(sent).toEqual(['partNumber=1 old', 'partNumber=2 old', 'partNumber=2 sample']);
  expect((await (await fetch(toGateway(address))).bytes()).length).toBe(300_000);
});

test('an exported file can be opened and deleted; a refused export leaves no file', async ({ phone }) => {
  const { page, gateway } = phone;
  // Calls a method of the download service by its name. evaluate passes a single argument to the
  // page, hence the pair of name and values.
  const run = (call: string, ...args: unknown[]) =>
    page.evaluate(async ([name, values]) => (await service('download'))[name](...values), [call, args] as const);
  await phone.signIn('teacher');

  const address = `${gateway.url}/storage/document/隐患.xlsx`;
  // The request for the sheet is answered with a JSON refusal. It must be recognised as such, not
  // saved under the name of the sheet.
  await phone.answerNext({ path: '/document/隐患.xlsx', body: { status: 1104, message: '您没有导出权限' } });
  await run('exportExcel', address, '隐患.xlsx');
  await phone.expectToast('导出失败：您没有导出权限');
  expect(await run('getLocalList')).toEqual({ ok: true, data: [] });
  await expect(page.getByRole('status')).toBeHidden();

  await run('exportExcel', address, '隐患.xlsx');
  await phone.expectToast('导出成功，可在我的下载中查看');
  const { data } = await run('getLocalList');
  expect(data).toEqual([expect.objectContaining({ filename: '隐患', filepath: '隐患.xlsx', suffix: 'xlsx' })]);

  // The wait and the call start together, because the download event could otherwise fire before
  // anything listens for it.
  const [opened] = await Promise.all([page.waitForEvent('download'), run('openFile', '隐患.xlsx')]);
  expect(opened.suggestedFilename()).toBe('隐患.xlsx');
  const sheet = Buffer.from(await (await fetch(address)).arrayBuffer());
  expect(await readFile(await opened.path())).toEqual(sheet);

  expect(await run('delLocalFile', data[0])).toBe(true);
  expect(await run('getLocalList')).toEqual({ ok: true, data: [] });
  await expect(page.getByRole('status')).toBeHidden();
  await run('openFile', '隐患.xlsx');
  await phone.expectToast('打开失败，不支持该文件格式');
});

test('on Android, photos, clips and downloads use the plugins, and permissions are explained first', async ({
  phone,
}) => {
  const { page, gateway } = phone;
  // The plugins must be in place before signing in, since signing in already asks for the push
  // permission.
  const android = await simulateAndroid(page);
  const callsOf = async (call: string) => (await android.calls()).filter((one) => one.call === call);
  await phone.signIn('teacher');
  expect(await callsOf('MobilePush.requestPermissions')).toHaveLength(1);

  const photo = () => page.evaluate(async () => (await (await service('capture')).takePhoto())?.name);
  // The promise isn't awaited yet, because it settles only after the dialog has been answered.
  // Awaiting it here would block the test.
  const refused = photo();
  await phone.answer('取消', '拍照功能需要开启相机权限');
  expect(await refused).toBeUndefined();
  // Declining the app's own explanation must not bring up the permission request of the system.
  expect(await callsOf('Camera.requestPermissions')).toEqual([]);

  const taken = photo();
  await phone.answer('点击授权');
  expect(await taken).toBe('IMG_1.jpg');
  expect(await callsOf('Camera.takePhoto')).toEqual([
    { call: 'Camera.takePhoto', options: expect.objectContaining({ quality: 50, targetWidth: 1024 }) },
  ]);

  expect(await page.evaluate(async () => (await (await service('capture')).captureVideo())?.name)).toBe('VID_1.mp4');
  await phone.expectToast('视频超过15秒，上传会比较慢');
  await expect(page.getByRole('status')).toBeHidden();

  const kept = page.evaluate(async (url) => {
    const download = await service('download');
    // The same title is used twice, so the second file must get a name of its own, 隐患(2).xlsx,
    // instead of overwriting the first.
    await download.downloadMutiFiles([url, url].map((address) => ({ url: address, title: '隐患.xlsx' })));
    const { data } = await download.getLocalList();
    await download.openFile(data[0].filepath);
    return [data.map((file: { filepath: string }) => file.filepath), await download.delLocalFile(data[0])];
  }, `${gateway.url}/storage/document/隐患.xlsx`);
  await phone.answer('点击授权', '下载文件需要开启存储权限');
  expect(await kept).toEqual([expect.arrayContaining(['隐患.xlsx', '隐患(2).xlsx']), true]);
  await phone.expectToast('下载成功，可在我的下载中查看');
  expect(await callsOf('FileOpener.open')).toHaveLength(1);
});

test('HEIC and WebP pictures become JPEG files; the camera plugin’s copies of clips are deleted', async ({ phone }) => {
  const { page } = phone;
  const copies = 'file:///app/Documents/ion_ios_camera_videos';
  const clip = (uri: string, webPath = 'data:video/mp4,7') => ({ type: 1, uri, webPath, thumbnail: BLUE });
  // Each inner list is the result of one visit to the picker: eight items on the first, a single
  // clip on the second.
  const { calls } = await simulateAndroid(page, [
    [
      { type: 0, uri: '/cache/IMG_1.HEIC', webPath: 'data:image/heic,unknown', thumbnail: PICTURE },
      { type: 0, uri: '/cache/IMG_2.webp', webPath: `data:image/webp;base64,${BLUE}`, thumbnail: PICTURE },
      clip(`${copies}/IMG%203.MP4`),
      // Clips outside `copies` may be the user's own, so they aren't deleted.
      clip('file:///DCIM/IMG_4.MP4'),
      clip(`${copies}_old/IMG_5.MP4`),
      clip(`${copies}/../IMG_6.MP4`),
      clip(`${copies}/..%2FIMG_7.MP4`),
      clip(`${copies}/%2E%2E`),
    ],
    [clip(`${copies}/IMG_8.MP4`, 'data:lost')],
  ]);
  await phone.signIn('teacher');
  const choose = () =>
    page.evaluate(async () => {
      const files: File[] = await (await service('capture')).pickPhotos();
      return Promise.all(files.map(async (file) => [file.name, btoa(String.fromCharCode(...(await file.bytes())))]));
    });
  const chosen = choose();
  await phone.answer('点击授权', '选择相册功能需要开启媒体访问权限');
  // The data of the first picture can't be read as an image, so the file gets the content of its
  // thumbnail, under a name ending in .jpg. For the second, any content other than BLUE's JPEG
  // conversion would fail the pattern.
  expect(await chosen).toEqual(
    expect.arrayContaining([
      ['IMG_1.jpg', PICTURE],
      // The web view can read this picture, so it is converted, not replaced by its thumbnail.
      ['IMG_2.jpg', expect.stringMatching(/^\/9j\//)],
      ['IMG_4.MP4', btoa('7')],
    ]),
  );
  // The data of this clip can't be loaded, so the choice ends in an error. Its copy must be
  // deleted all the same, as the list below shows.
  await choose();
  await expect(page.getByRole('alertdialog')).toContainText('获取图片失败');
  const deleted = (await calls()).filter(({ call }) => call === 'Filesystem.deleteFile');
  // The address is decoded before it is used: IMG%203.MP4 becomes "IMG 3.MP4". The other clips of
  // the first visit lead out of the folder, even if only after decoding, or lie in one whose name
  // merely begins the same way.
  expect(deleted.map(({ options }) => options)).toEqual(
    ['IMG 3.MP4', 'IMG_8.MP4'].map((name) => ({ directory: 'DOCUMENTS', path: `ion_ios_camera_videos/${name}` })),
  );
});

test('a long screenshot is not scaled below a readable width', async ({ phone }) => {
  await phone.signIn('teacher');
  // Returns the size of a picture after it has passed through the picker, starting from a canvas
  // of the given size.
  const stored = (width: number, height: number) =>
    phone.page.evaluate(
      async ([width, height]) => {
        const canvas = Object.assign(document.createElement('canvas'), { width, height });
        // Small files aren't scaled, so noise makes this file large.
        const noise = new ImageData(300, 300);
        // Every fourth byte is the opacity and stays at 255. The other three are random and hardly
        // compress, so the noise alone takes up about 300 × 300 × 3 = 270,000 bytes.
        noise.data.forEach((_, at) => (noise.data[at] = at % 4 === 3 ? 255 : Math.random() * 256));
        canvas.getContext('2d')!.putImageData(noise, 0, 0);
        const base64 = canvas.toDataURL().replace(/.*,/, '');
        const { browserDevice } = window as unknown as { browserDevice: { pick(files: object[]): void } };
        browserDevice.pick([{ name: 'a.png', type: 'image/png', base64 }]);
        const picture = await createImageBitmap((await (await service('capture')).pickPhotos())[0]);
        return [picture.width, picture.height];
      },
      [width, height] as const,
    );
  // A height of 3000 is reduced to 2048, a factor of about 0.683. The picture of 1000 × 9000 gets
  // the same factor, giving 683 × 6144; fitting its height into 2048 would leave a width of only
  // 228. The third is 400 high, already below the limit for the short side, so it stays as it is.
  expect(await stored(1000, 3000)).toEqual([683, 2048]);
  expect(await stored(1000, 9000)).toEqual([683, 6144]);
  expect(await stored(9000, 400)).toEqual([9000, 400]);
  // Older iPhones can't draw more than 16 million pixels.
  expect(await stored(500, 50_000)).toEqual([400, 40_000]);
});

test('a refused request for the user’s permissions signs the user out, but an unreadable reply doesn’t', async ({
  phone,
}) => {
  const { page } = phone;
  const path = '/v1/relation/findDomainUserPerms';
  const load = () => page.evaluate(async () => (await service('account')).registerPermission());
  await phone.signIn('teacher');
  expect(await load()).toBe(true);
  // This reply isn't JSON and says nothing about the user's rights, so loading fails with a
  // network message and the user stays signed in.
  await phone.answerNext({ path, body: '<html>' });
  expect(await load()).toBe(false);
  await phone.expectToast('网络连接失败，请稍后再试');
  await expect(page.getByRole('tablist')).toBeVisible();
  await expect(page.getByRole('status')).toBeHidden();
  // This reply can be read and is a refusal, so the session ends and the sign-in form appears.
  await phone.answerNext({ path, body: { status: 500, message: '' } });
  expect(await load()).toBe(false);
  await phone.expectToast('权限验证失败，请重新登录');
  await expect(page.getByLabel('手机号')).toBeVisible();
});
