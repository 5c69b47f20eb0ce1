import { expect, test } from './app.ts';

/**
 * Inside the page: a core service by its name, as a page of the app would use it.
 * The journeys of the features go through their own pages.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
declare const service: (name: string) => Promise<any>;

const RED = 'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGM4ISeHFTEMLQkAkL9BAbKfPiIAAAAASUVORK5CYII=';
const BLUE = 'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGOQkzuBFTEMLQkAO79BAXNTPmcAAAAASUVORK5CYII=';

test('what the user picks lies in the storage, at the addresses that come back', async ({ phone }) => {
  await phone.signIn('teacher');
  await phone.device('pick', [
    { name: '东门,裂缝.PNG', type: 'image/png', base64: RED },
    { name: 'b.png', type: 'image/png', base64: BLUE },
  ]);
  const addresses = await phone.page.evaluate(async () => {
    const files = await (await service('capture')).pickPhotos(9, 100);
    return (await service('upload')).uploadMutiFiles(files) as Promise<string[]>;
  });
  expect(addresses.map(decodeURI)).toEqual([
    expect.stringMatching(/\/storage\/public\/png\/\d{8}\/东门_裂缝_\d+\.PNG$/),
    expect.stringMatching(/\/storage\/public\/png\/\d{8}\/b_\d+\.png$/),
  ]);
  const stored = await Promise.all(addresses.map(async (address) => (await fetch(address)).arrayBuffer()));
  expect(stored.map((bytes) => Buffer.from(bytes).toString('base64'))).toEqual([RED, BLUE]);
});

test('without its usual configuration the other storage takes over, and a lost file is told', async ({ phone }) => {
  await phone.signIn('teacher');
  // the real client speaks to the vendor's address; the gateway's storage answers in its place
  const cloud = /^https:\/\/storage\.oss-cn-hangzhou\.aliyuncs\.com/;
  await phone.page.route(cloud, async (route) => {
    const url = route.request().url().replace(cloud, `${phone.gateway.url}/storage`);
    if (url.includes('lost')) await route.abort();
    else await route.fulfill({ response: await route.fetch({ url }) });
  });
  await phone.answerNext({ path: '/v1/oss/encrypt/config', status: 503 });
  const clip = Buffer.alloc(300_000, 7).toString('base64');
  await phone.device('pick', [
    { name: 'lost.png', type: 'image/png', base64: RED },
    { name: '巡查.mp4', type: 'video/mp4', base64: clip },
  ]);
  const addresses = await phone.page.evaluate(async () => {
    const files = await (await service('capture')).pickPhotos();
    return (await service('upload')).uploadMutiFiles(files) as Promise<string[]>;
  });
  await expect(phone.page.getByRole('status')).toHaveText('上传失败！');
  expect(addresses.map(decodeURI)).toEqual([
    expect.stringMatching(/^https:\/\/storage\.oss-cn-hangzhou\.aliyuncs\.com\/public\/mp4\/\d{8}\/巡查_\d+\.mp4$/),
  ]);
  const stored = await fetch(addresses[0]!.replace(cloud, `${phone.gateway.url}/storage`));
  expect(Buffer.from(await stored.arrayBuffer()).toString('base64')).toBe(clip);
});
