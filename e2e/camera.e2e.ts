/*
 * Checks how live cameras are shown: a stream plays in a video element, other web addresses open
 * in an iframe, and a failure leads to a status text and a button to reconnect. Some tests go
 * through the list of cameras, while others open the detail page with data of their own to control
 * the address exactly. Replies are delayed or dropped to catch the page while it is still
 * connecting.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from './app.ts';

/**
 * A visible video element may still be frozen. Its time passing zero shows that playback has
 * really begun, and polling allows for the time the stream needs to start.
 */
const expectPlaying = (video: Locator) =>
  expect.poll(() => video.evaluate((one: HTMLVideoElement) => one.currentTime)).toBeGreaterThan(0);

test('a camera found by its place shows live video, as a stream or a web page', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('guard');
  await phone.openApp('视频监控');
  await phone.tap('校门与围墙（4）');

  const video = front.locator('video');
  await front.getByText('南门入口').tap();
  await expectPlaying(video);
  await expect(front.getByRole('status')).toBeHidden();
  await phone.device('back');
  // Simulates an older phone, which needs a library to play a stream.
  await page.evaluate(() => (HTMLMediaElement.prototype.canPlayType = () => ''));
  await front.getByText('北门车辆通道').tap();
  await expectPlaying(video);
  await phone.device('back');

  await front.getByText('东侧围墙').tap();
  await expect(front.locator('iframe')).toHaveAttribute('src', /\?clip=.+\.mp4&aspect=fullscreen$/);
  await phone.device('back');

  // Only the next request is dropped. The retry gets the gateway's answer, which for this camera
  // is a failure of a different kind, so the two texts must differ.
  await phone.answerNext({ path: '/v1/appapi/monitor/monitorvideo/getPlayUrl', drop: true });
  await front.getByText('西门').tap();
  await expect(front.getByRole('status')).toHaveText('网络连接失败，请重试');
  await phone.tap('重新连接');
  await expect(front.getByRole('status')).toHaveText('连接失败：监控点标识有误或设备不在线');
});

test('live video stops while another page is open above it, and can be restarted after its end', async ({ phone }) => {
  const { front, page } = phone;
  const path = '/v1/appapi/monitor/monitorvideo/getPlayUrl';
  const players = page.locator('video');
  await phone.signIn('guard');
  await phone.answerNext({ path, delay: 1000 });
  await phone.open('MonitoringDetailPage', {
    data: { accessPlatform: '1', monitorPoint: 'gate-south', transmode: '1' },
  });
  await expect(front.getByRole('status')).toHaveText('正在连接设备...');
  // Waiting has to begin before the other page opens, or the delayed reply could arrive unnoticed.
  // The address then comes in while the camera page is covered, and no player may start there.
  const answered = page.waitForResponse((response) => response.url().includes(path));
  await phone.open('MonitoringPage');
  await answered;
  await expect(players).toHaveCount(0);
  await phone.device('back');
  await expectPlaying(players);
  await expect(front.getByRole('status')).toBeHidden();

  // Jumps to the end instead of waiting for it. The app treats the end of a live video as a
  // failure and offers to reconnect.
  await players.evaluate((video: HTMLVideoElement) => (video.currentTime = video.duration));
  await expect(front.getByRole('status')).toHaveText('数据请求失败');
  await phone.tap('重新连接');
  await expect(front.getByRole('status')).toBeHidden();
});

/**
 * An address whose path ends in .m3u8, in any letter case, is played as a video; the same ending
 * inside a query isn't. For web pages, the aspect parameter joins an existing query with "&" or
 * else starts one with "?", even after a "#".
 */
const CAMERAS = [
  { htpurl: 'https://camera.example/A.M3U8?token=1', shown: 'video' },
  { htpurl: 'https://camera.example/view', shown: 'iframe[src$="/view?aspect=fullscreen"]' },
  { htpurl: 'https://camera.example/view?list=a.m3u8', shown: 'iframe[src$="a.m3u8&aspect=fullscreen"]' },
  { htpurl: 'https://camera.example/#/view', shown: 'iframe[src$="/#/view?aspect=fullscreen"]' },
  { htpurl: 'javascript:alert(1)', shown: 'text=连接失败：监控点标识有误或设备不在线' },
  { htpurl: '', shown: 'text=连接失败：监控点标识有误或设备不在线' },
];

test('the address decides how a camera is shown', async ({ phone }) => {
  await phone.page.route('https://camera.example/**', (route) => route.fulfill({ body: '' }));
  await phone.signIn('guard');
  for (const { htpurl, shown } of CAMERAS) {
    await phone.open('MonitoringDetailPage', { data: { accessPlatform: 2, htpurl } });
    // Being attached is enough, since the replies are empty and there is nothing to play. The
    // address is passed as a message to tell which row failed.
    await expect(phone.front.locator(shown), htpurl).toBeAttached();
  }
});

test('the web page of a camera can’t replace the app', async ({ phone, errors }) => {
  const { front, page } = phone;
  const body = '<a href="https://camera.example/trap" target="_top">放大</a>';
  await page.route('https://camera.example/**', (route) => route.fulfill({ body, contentType: 'text/html' }));
  await phone.signIn('guard');
  const data = { accessPlatform: 2, htpurl: 'https://camera.example/view' };
  await phone.open('MonitoringDetailPage', { data });
  await front.frameLocator('iframe').getByRole('link').tap();
  // splice also empties the list, so the expected browser message doesn't stay among the errors.
  // The link asks to replace the whole window, which the sandbox of the iframe prevents.
  await expect.poll(() => errors.splice(0)).toEqual([expect.stringContaining('is sandboxed')]);
  await expect(front.getByRole('button', { name: '返回' })).toBeVisible();
});

test('a user without permission sees no cameras, and the app doesn’t request them', async ({ phone }) => {
  await phone.signIn('parent');
  await phone.open('MonitoringPage');
  await expect(phone.front.getByText('没有数据')).toBeVisible();
  // An empty page alone could also come from an empty reply, so the requests are checked as well.
  expect(await phone.requests('/v1/appapi/monitor/monitorvideo/getTree')).toEqual([]);
});
