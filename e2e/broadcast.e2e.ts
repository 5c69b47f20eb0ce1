/*
 * Plays music on simulated loudspeakers of two schools and compares what the page shows with the
 * broadcasts each school received. The tests select terminals, start a broadcast through a
 * confirmation, and then change the volume, stop it, or open other pages on top. Much depends on
 * the order of these steps, since every page must keep its own school and selection while others
 * open and close. Lists of broadcasts are matched as a whole, so an additional broadcast fails a
 * test too.
 */
import { expect, test, type Phone } from './app.ts';
import { broadcastsOf, chooseTerminals } from './loudspeakers.ts';

/**
 * Finds the display of the current broadcast. It is empty when nothing is playing, which the tests
 * use to see that a broadcast has ended.
 */
const onAir = ({ front }: Phone) => front.locator('app-on-air');

async function play(phone: Phone, name: string): Promise<void> {
  await phone.tap(`广播${name}`);
  await phone.answer('确定');
}

async function openRecordOf(phone: Phone, domain: string): Promise<void> {
  await phone.tapNotification('danger', 'danger-12', domain);
  await expect(phone.front.getByText('窗户限位器失灵')).toBeVisible();
}

test('music plays in some zones or the whole school until it ends or is stopped', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('dispatcher');
  // Delays the login to the loudspeakers, so the page is opened and used before it has finished.
  await phone.answerNext({ path: '/primary/v1/broadcast/login', delay: 500 });
  await phone.open('BroadcastPage');
  await phone.tap('广播校歌');
  await phone.answer('选择区域');
  // The numbers in the labels count the terminals of a zone. Two and one make three, which are the
  // last three names in the list below.
  for (const zone of ['操场 ( 2 )', '校门 ( 1 )']) await front.getByRole('checkbox', { name: zone }).check();
  await phone.device('back');
  await play(phone, '校歌');
  await expect(onAir(phone)).toContainText('00:02 / 185');
  const everywhere = ['一楼走廊_101', '二楼走廊_102', '三楼走廊_103', '主席台_201', '跑道东侧_202', '南门_301'];
  expect(await broadcastsOf(phone)).toMatchObject([
    { url: expect.stringContaining('校歌'), terminals: everywhere.slice(3) },
  ]);

  await expect(front.getByRole('slider')).toHaveValue('60');
  await phone.tap('增大音量');
  // One step adds ten to the 60 shown before. The check is repeated until it holds, because the
  // change reaches the loudspeakers after the tap.
  await expect.poll(() => broadcastsOf(phone)).toMatchObject([{ volume: '70' }]);
  await front.getByRole('slider').fill('30');
  await expect.poll(() => broadcastsOf(phone)).toMatchObject([{ volume: '30' }]);

  await phone.tap('广播放学曲');
  // Only one broadcast can run at a time, so a second is turned down until the first has been
  // stopped.
  await phone.answer('确认', '请先停止当前广播');

  // A volume set just before the user closes the page is still sent, and the broadcast continues.
  await front.getByRole('slider').fill('10');
  await phone.device('back');
  await expect.poll(() => broadcastsOf(phone)).toMatchObject([{ volume: '10' }]);
  await phone.open('BroadcastPage');
  await expect(front.getByRole('button', { name: '停止广播校歌' })).toBeVisible();
  await expect(front.getByRole('slider')).toHaveValue('10');
  // Starts the app again while the music plays. The page must find the running broadcast, or the
  // user would have no means to stop it.
  await phone.start();
  await phone.open('BroadcastPage');
  await onAir(phone).getByRole('button', { name: '停止' }).tap();
  await phone.answer('确定');
  await phone.expectToast('广播已停止');
  expect(await broadcastsOf(phone)).toMatchObject([{ stopped: true }]);

  await front.getByRole('checkbox', { name: '全校广播' }).check();
  await play(phone, '下课铃');
  await expect(onAir(phone)).toContainText('00:01 / 6');
  // The list still holds the stopped broadcast, so the new one is second.
  expect((await broadcastsOf(phone))[1]).toMatchObject({ terminals: everywhere });
  // The bell lasts six seconds, so eight are enough for it to end without help.
  await expect(onAir(phone)).toBeEmpty({ timeout: 8000 });
  // The only request to stop came from the first broadcast. One that ends by itself doesn't send
  // another.
  expect(await phone.requests('/primary/v1/broadcast/play/control')).toHaveLength(1);
  await phone.start();
  await phone.open('BroadcastPage');
  await expect(front.getByText('已添加【默认】区域')).toBeVisible();
  await expect(front.getByRole('checkbox', { name: '全校广播' })).not.toBeChecked();
  await expect(onAir(phone)).toBeEmpty();
});

test('a broadcast page sends only to its own school, even after pages of another school have opened on top', async ({
  phone,
}) => {
  const { front, page } = phone;
  await phone.signIn('supervisor');
  await phone.open('BroadcastPage');
  await chooseTerminals(phone, '主席台');
  await openRecordOf(phone, 'middle');
  await phone.device('back');
  // Adds a terminal on the first page after a page of the other school was open. The broadcast at
  // the end must reach both this one and the one chosen before.
  await front.getByRole('checkbox', { name: '南门' }).check();
  await phone.device('back');
  await phone.tap('广播校歌');
  await expect(page.getByText('确认发送广播')).toBeVisible();
  await openRecordOf(phone, 'middle');
  // A confirmation left open would otherwise lie over the record of another school, where it would
  // be unclear which school it concerns.
  await expect(page.getByText('确认发送广播')).toBeHidden();

  // The terminals of the other school have the same addresses, but aren't selected.
  await phone.open('BroadcastPage');
  await phone.tap('广播校歌');
  await phone.answer('取消', '使用广播功能前，请先选择广播区域');
  await front.getByRole('checkbox', { name: '全校广播' }).check();
  // Holds the request for two and a half seconds, so the user can leave the page before it is
  // answered.
  await phone.answerNext({ path: '/middle/v1/broadcast/play/mp3', delay: 2500 });
  await play(phone, '放学曲');

  // The user returns to the first broadcast page while the request is pending.
  await phone.device('back');
  await phone.device('back');
  // Confirms that the page may be left although its request is pending.
  await phone.answer('确定');
  await phone.device('back');
  await expect(front.getByText('已添加【默认】区域')).toBeVisible();
  await play(phone, '校歌');
  await expect(onAir(phone)).toContainText('校歌');
  // Each school must have exactly its own song. The late answer for one must not change the
  // display or the terminals of the other.
  await expect
    .poll(() => broadcastsOf(phone, 'middle'))
    .toMatchObject([{ url: expect.stringContaining('放学曲'), terminals: { length: 6 } }]);
  expect(await broadcastsOf(phone)).toMatchObject([
    { url: expect.stringContaining('校歌'), terminals: ['主席台_201', '南门_301'] },
  ]);

  await openRecordOf(phone, 'middle');
  await phone.open('BroadcastPage');
  await phone.tap('停止广播放学曲');
  await phone.answer('确定');
  await phone.expectToast('广播已停止');
  expect(await broadcastsOf(phone, 'middle')).toMatchObject([{ stopped: true }]);
  // Stopping the music in one school leaves the other playing.
  expect(await broadcastsOf(phone)).toMatchObject([{ stopped: false }]);
});

test('if a second broadcast page opens before the user confirms a broadcast, the broadcast isn’t sent', async ({
  phone,
}) => {
  const { front, page } = phone;
  await phone.signIn('dispatcher');
  await chooseTerminals(phone, '南门');
  await phone.device('back');
  await phone.open('BroadcastPage');
  await phone.tap('广播校歌');
  await expect(page.getByText('确认发送广播')).toBeVisible();
  // The confirmation belongs to the first page, but is answered only after the second has opened.
  // The answer must then have no effect.
  await phone.open('BroadcastPage');
  await phone.answer('确定');
  // A selection on the second page doesn’t change the selection on the first.
  await front.getByRole('checkbox', { name: '全校广播' }).check();
  await phone.device('back');
  await expect(front.getByRole('checkbox', { name: '全校广播' })).not.toBeChecked();
  await play(phone, '放学曲');
  // The list must have exactly one entry. If the song confirmed earlier had been sent, there would
  // be two and the comparison would fail.
  await expect
    .poll(() => broadcastsOf(phone))
    .toMatchObject([{ url: expect.stringContaining('放学曲'), terminals: ['南门_301'] }]);
});

test('a preview plays on the phone, or shows an error if it can’t be played', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('dispatcher');
  await phone.open('BroadcastPage');
  await phone.tap('试听下课铃');
  await expect(front.getByText('【正在播放】下课铃_1693526401')).toBeVisible();
  await phone.tap('试听上课铃');
  // A second preview can't start before the first has ended, just as with broadcasts.
  await phone.answer('确认', '请先停止当前播放');
  await expect(front.getByText('【正在播放】')).toBeHidden({ timeout: 8000 });
  // From here on, requests for the music files fail, so the next preview can't load its sound.
  await page.route(/storage.music/, (route) => route.abort());
  await phone.tap('试听放学曲');
  await phone.expectToast('音源文件出错，请联系管理员');
  await expect(front.getByRole('button', { name: '试听放学曲' })).toBeVisible();
  // Previews are heard on the phone only, so the loudspeakers must have received nothing.
  expect(await broadcastsOf(phone)).toEqual([]);
});

test('a broadcast that can’t be stopped can be removed to start the next', async ({ phone }) => {
  const { front } = phone;
  // The name also serves as address and key, because the file is never played on the phone here.
  const musics = ['防空警报', '疏散通知'].map((musicName) => ({ musicName, musicUrl: musicName, musicKey: musicName }));
  const refused = { path: '/primary/v1/broadcast/play/control', body: { code: 404 } };
  await phone.signIn('dispatcher');
  await phone.answerNext({
    path: '/v1/webapi/broadcastgroup/getGroupMusicList',
    body: { code: 200, result: [{ groupName: '警报', musics }] },
  });
  // The app leaves out terminals without an address.
  const zones = [{ itcTerminalList: null }, { itcTerminalList: [{ name: '备用' }, { address: '192.168.12.11' }] }];
  // The first zone has no list at all, and the second has one terminal without an address. The
  // whole school therefore comes down to a single terminal, and the page must cope with both gaps.
  await phone.answerNext({ path: '/primary/v1/broadcast/getZone', body: { code: 0, data: zones } });
  await phone.open('BroadcastPage');
  await front.getByRole('checkbox', { name: '全校广播' }).check();
  await play(phone, '防空警报');
  // The request to stop is refused twice, because the app signs in again and repeats it after the first refusal.
  await phone.answerNext(refused);
  await phone.answerNext(refused);
  await onAir(phone).getByRole('button', { name: '停止' }).tap();
  await phone.answer('确定');
  // Accepting removes the broadcast from the display although the loudspeakers refused to stop it.
  // Without this, the check for a running broadcast would block the next one.
  await phone.answer('是', '停止失败，是否不再显示该广播？');
  await expect(onAir(phone)).toBeEmpty();
  await play(phone, '疏散通知');
  await expect(onAir(phone)).toContainText('疏散通知');
});
