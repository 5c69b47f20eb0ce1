import { simulateAndroid, simulateIphone } from './native-phone.ts';
import { expect, test } from './app.ts';

const SETTINGS = '需要到系统设置中手动配置';

test('on Android, the app offers the system settings when Android stops asking for a permission', async ({ phone }) => {
  const { page, gateway } = phone;
  const android = await simulateAndroid(page);
  await phone.signIn('teacher');
  await android.refuse();
  const photo = () => page.evaluate(async () => void (await (await service('capture')).takePhoto()));
  const sheet = () =>
    page.evaluate(async (url) => (await service('download')).exportExcel(url, '隐患.xls'), `${gateway.url}/x.xls`);
  for (const [use, question] of [
    [photo, '拍照功能需要开启相机权限'],
    [sheet, '导出文件需要开启存储权限'],
  ] as const) {
    for (const last of [false, false, true]) {
      const used = use();
      await phone.answer('点击授权', question);
      if (last) await phone.answer('前往配置', SETTINGS);
      await used;
    }
  }
  await phone.expectToast('导出失败：没有权限');
  const opened = (await android.calls()).filter(({ call }) => call === 'NativeSettings.open');
  expect(opened.map(({ options }) => options['optionAndroid'])).toEqual(['application_details', 'application_details']);
});

test('on an iPhone, a refused camera first shows an error, then offers the system settings', async ({ phone }) => {
  const { page } = phone;
  const iphone = await simulateIphone(page);
  const missing = page.getByText('无法打开相机，请检查相机权限');
  await phone.signIn('teacher');
  await iphone.refuse();
  await phone.tab('我的');
  await phone.tap('扫一扫');
  await expect(missing).toBeVisible();
  await phone.tap('返回');
  await phone.tap('扫一扫');
  await phone.answer('取消', SETTINGS);
  await expect(missing).toBeVisible();
  const photo = page.evaluate(async () => (await service('capture')).takePhoto());
  await phone.answer('取消', SETTINGS);
  expect(await photo).toBeUndefined();
});

test('on an iPhone, the app doesn’t explain the microphone permission', async ({ phone }) => {
  const { front, page } = phone;
  await simulateIphone(page);
  await phone.signIn('principal');
  await phone.openApp('校园广播');
  await front.getByRole('checkbox', { name: '全校广播' }).check();
  await front.getByRole('tab', { name: '广播讲话' }).tap();
  await phone.tap('开始');
  await phone.tap('停止');
  await phone.expectToast('广播发送成功');
});

test('an update is downloaded and installed only with the storage permission', async ({ phone }) => {
  const { page, gateway } = phone;
  const android = await simulateAndroid(page);
  const called = async (name: string) => (await android.calls()).filter(({ call }) => call === name).length;
  await phone.signIn('teacher');
  await page.evaluate(async () => (await service('http')).nav.push('SettingPage'));
  const update = async () => {
    const release = { version: '2', downloadUrl: `${gateway.url}/index.html` };
    await phone.answerNext({ path: '/v1/distribution/ANDROID/version/latest', body: { status: 0, data: release } });
    await phone.tap('检查更新');
    await phone.answer('确定', '发现新版本2');
  };
  await android.refuse();
  await update();
  await phone.expectToast('请允许存储权限才能下载更新');
  expect(await called('FileTransfer.downloadFile')).toBe(0);
  await android.refuse(false);
  await update();
  await expect.poll(() => called('FileOpener.open')).toBe(1);
});

test('a download that ends after its page was left and reopened doesn’t delete the newly downloaded file', async ({
  phone,
}) => {
  const { page, gateway } = phone;
  const android = await simulateAndroid(page);
  await phone.signIn('teacher');
  const open = () =>
    page.evaluate(
      async (fileUrl) =>
        (await service('http')).nav.push('FileDownloadPage', { data: { id: '1', fileName: '检查表.xlsx', fileUrl } }),
      `${gateway.url}/storage/document/检查表.xlsx`,
    );
  let end: (() => Promise<void>) | undefined;
  await page.route('**/storage/document/*', (route) => (end ? route.fallback() : void (end = () => route.fallback())));
  await open();
  await phone.answer('点击授权', '下载功能需要开启存储权限');
  await expect.poll(() => end).toBeTruthy();
  await phone.tap('返回');
  await open();
  await expect(phone.front.getByText('文件已下载')).toBeVisible();
  await end!();
  await phone.tap('打开文件');
  const callsOf = async (name: string) => (await android.calls()).filter(({ call }) => call === name);
  await expect.poll(() => callsOf('Filesystem.deleteFile')).toHaveLength(1);
  await expect.poll(() => callsOf('FileOpener.open')).toHaveLength(1);
  const [removed] = await callsOf('Filesystem.deleteFile');
  const [opened] = await callsOf('FileOpener.open');
  expect(opened!.options['filePath']).not.toBe(`file:///${removed!.options['path']}`);
});
