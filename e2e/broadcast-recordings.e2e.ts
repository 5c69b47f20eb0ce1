/*
 * Drives the recorder and the spoken messages of the broadcast console through pauses,
 * interruptions, slow or failed uploads and refused requests. Most tests first select terminals,
 * then open the console at one tab, speak or record, and finally ask the simulated loudspeakers
 * which broadcasts arrived. The result is judged by that list as well as by the screen, so a
 * message that was wrongly sent is noticed. Delays and failures must be prepared before the tap
 * that causes the request.
 */
import { simulateAndroid } from './native-phone.ts';
import { expect, test, type Phone } from './app.ts';
import { broadcastsOf, chooseTerminals } from './loudspeakers.ts';
import { delayMicrophone } from './steps.ts';

async function openConsole(phone: Phone, tab: string): Promise<void> {
  await phone.open('BroadcastPage');
  await phone.front.getByRole('tab', { name: tab }).tap();
}

test('a recording is paused, saved, broadcast, renamed and deleted', async ({ phone }) => {
  const { front, page } = phone;
  const timer = front.getByRole('timer');
  await phone.signIn('principal');
  await chooseTerminals(phone, '南门');
  await phone.device('back');
  await openConsole(phone, '我的录音');
  await phone.tap('创建');
  await phone.tap('录音');
  await expect(timer).toHaveText('00:00:01');
  await phone.tap('暂停');
  // Waits more than a second of real time, so a timer that still ran would have moved on to
  // 00:00:02.
  await page.waitForTimeout(1200);
  await expect(timer).toHaveText('00:00:01');
  await phone.tap('继续');
  await expect(timer).toHaveText('00:00:02');
  // Leaving the app pauses the recording instead of ending it, so the two seconds recorded so far
  // can still be saved.
  await phone.leaveApp();
  await phone.expectToast('录音已中断');
  await expect(front.getByRole('button', { name: '继续' })).toBeVisible();

  // The recording is kept after a cancelled deletion, a cancelled save and a failed upload.
  await phone.device('back');
  await phone.answer('取消', '你确认删除该录音吗？');
  await phone.tap('保存');
  await phone.answer('取消');
  // Drops the connection for the next upload only, so that the later attempt with the same name
  // can succeed.
  await phone.answerNext({ path: '/v1/oss/upload', drop: true });
  await phone.tap('保存');
  await page.getByPlaceholder('录音文件名称').fill('防溺水提醒');
  await phone.answer('确定');
  await phone.expectToast('保存失败，错误信息：连接失败');
  await phone.tap('录音');
  await phone.answer('取消', '你确认删除该录音吗？');
  // The time is unchanged after the failed upload and the cancelled deletion, which shows that the
  // recording itself is still there.
  await expect(timer).toHaveText('00:00:02');
  await phone.tap('保存');
  await page.getByPlaceholder('录音文件名称').fill('防溺水提醒');
  // Keeps the upload pending long enough to press the back key and try to start a new recording in
  // the meantime.
  await phone.answerNext({ path: '/v1/oss/upload', delay: 1500 });
  await phone.answer('确定');
  await expect(page.getByText('保存中')).toBeVisible();
  // The back key hides the cover. No new recording can start yet, because the end of the upload would discard it.
  await phone.device('back');
  // A forced tap skips the checks of Playwright that the button can receive it, so the attempt is
  // made even while the page is busy.
  await front.getByRole('button', { name: '录音', exact: true }).tap({ force: true });
  await phone.expectToast('保存中');
  await phone.expectToast('保存成功');
  await phone.device('back');

  // The length in the list matches the two seconds on the timer. The pauses aren't counted.
  await expect(front.getByText('00:02')).toBeVisible();
  await phone.tap('广播防溺水提醒');
  await phone.answer('确定');
  await expect.poll(() => broadcastsOf(phone)).toMatchObject([{ terminals: ['南门_301'] }]);

  await phone.tap('编辑');
  const row = front.locator('.row', { hasText: '防溺水提醒' });
  // Only the first request is refused. The loop below makes the same change twice, so its first
  // round must leave the old name in place and its second must show the new one.
  await phone.answerNext({ path: '/v1/webapi/broadcastrecord', body: { code: 500, message: '' } });
  for (const [answer, name] of [
    ['重命名失败，请重试', '防溺水提醒'],
    ['重命名成功', '假期防溺水'],
  ] as const) {
    // The row is looked up by the old name, which it still has at the start of both rounds. After
    // the loop it must be found by the new name.
    await row.getByRole('button', { name: '重命名' }).tap();
    await page.getByPlaceholder('录音文件名称').fill('假期防溺水');
    await phone.answer('确定');
    await phone.expectToast(answer);
    await expect(front.getByText(name)).toBeVisible();
  }
  await phone.device('back');
  await expect(front.getByText('假期防溺水')).toBeVisible();
  await phone.tap('编辑');
  await front.locator('.row', { hasText: '假期防溺水' }).getByRole('button', { name: '删除' }).tap();
  await phone.answer('确认');
  await phone.expectToast('删除成功');
  await expect(front.getByText('2首')).toBeVisible();
  await phone.device('back');
  // The count is checked again outside the edit mode, so that both views agree about the deletion.
  await expect(front.getByText('2首')).toBeVisible();
});

test('a spoken message goes to the school and the terminals selected before speaking', async ({ phone }) => {
  const { front } = phone;
  await phone.signIn('supervisor');
  await openConsole(phone, '广播讲话');
  await phone.tap('开始');
  // No terminals are selected yet, so the app offers to choose some instead of starting to record.
  await phone.answer('选择区域');
  await front.getByRole('checkbox', { name: '主席台' }).check();
  await phone.device('back');
  await phone.tap('开始');
  await expect(front.getByRole('timer')).toHaveText('00:00:01');
  // The upload takes three seconds, which leaves time to change the selection before the message
  // is broadcast.
  await phone.answerNext({ path: '/v1/oss/upload', delay: 3000 });
  await phone.tap('停止');
  await expect(front.getByText('广播发送中...')).toBeVisible();

  // During the upload, the user selects terminals in this school and in another.
  await chooseTerminals(phone, '南门');
  await front.getByRole('checkbox', { name: '主席台' }).uncheck();
  await phone.tapNotification('danger', 'danger-12', 'middle');
  await expect(front.getByText('窗户限位器失灵')).toBeVisible();
  await chooseTerminals(phone, '一楼走廊');
  await phone.expectToast('广播发送成功');
  // The terminal was unchecked during the upload, but still gets the message, and those checked
  // later don't. The selection at the time of speaking decides.
  expect(await broadcastsOf(phone)).toMatchObject([{ terminals: ['主席台_201'] }]);
  expect(await broadcastsOf(phone, 'middle')).toEqual([]);
});

test('after one minute, a spoken message ends and is sent, unless the user has left', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('principal');
  await chooseTerminals(phone, '南门');
  await phone.device('back');
  await openConsole(phone, '广播讲话');
  // With the clock under control, a minute of speech passes at once through runFor. The clock is
  // installed before the first message starts, so that its timers are already covered.
  await page.clock.install();
  // The microphone takes half a second to start, which gives the test a moment between the tap and
  // the recording. That is why each start is followed by running the clock for 500 milliseconds.
  await delayMicrophone(phone, 500);
  await phone.tap('开始');
  // The tabs in the header are disabled, because only the current one has the button to stop the message.
  await expect(front.locator('ion-header')).toHaveAttribute('inert');
  await page.clock.runFor(500);
  await expect(front.getByRole('button', { name: '停止' })).toBeVisible();
  await phone.device('back');
  // Passes the one-minute limit after the user has closed the page. If the recording were still
  // active, it would end here and be sent, and the count at the end would be too high.
  await page.clock.runFor(61_000);
  await openConsole(phone, '广播讲话');
  const speak = async () => {
    await phone.tap('开始');
    await page.clock.runFor(500);
    await expect(front.getByRole('button', { name: '停止' })).toBeVisible();
  };
  await speak();
  // The minute passes while the app is in the background, so this message is interrupted and not
  // sent.
  await phone.leaveApp(() => page.clock.runFor(61_000));
  await phone.expectToast('录音已中断');
  await speak();
  await page.clock.runFor(61_000);
  await phone.expectToast('广播发送成功');
  // Three messages were begun, but only the one that reached its limit with the page open was
  // broadcast.
  expect(await broadcastsOf(phone)).toHaveLength(1);
});

test('a phone call discards the message that is being spoken', async ({ phone }) => {
  const { front, page } = phone;
  const android = await simulateAndroid(page);
  await phone.signIn('principal');
  await phone.openApp('校园广播');
  // Without access to the local network, broadcasts still work if their server is outside it.
  await phone.answer('取消', '广播功能需要开启本地网络权限');
  await front.getByRole('checkbox', { name: '全校广播' }).check();
  await phone.tap('试听校歌');
  await expect(front.getByText('【正在播放】')).toBeVisible();
  await front.getByRole('tab', { name: '广播讲话' }).tap();
  await phone.tap('开始');
  await phone.answer('点击授权', '录音功能需要开启麦克风权限');
  await expect(front.getByRole('button', { name: '停止' })).toBeVisible();
  // The preview stops, because the microphone would record it.
  await expect(front.getByText('【正在播放】')).toBeHidden();
  await android.fireEvent('VoiceRecorder.voiceRecordingInterrupted');
  await phone.expectToast('录音已中断');
  // Speaks again at once, to show that an interruption doesn't block the next message.
  await phone.tap('开始');
  await phone.tap('停止');
  await phone.expectToast('广播发送成功');
  expect(await broadcastsOf(phone)).toHaveLength(1);
  // One message was discarded and one was sent, and the file of each must be deleted from the
  // phone.
  expect((await android.calls()).filter(({ call }) => call === 'Filesystem.deleteFile')).toHaveLength(2);
});

test('the broadcast page closes if the list of recordings is refused, but stays open during a broadcast', async ({
  phone,
}) => {
  const { front, page } = phone;
  // Each call refuses just one request, so it is repeated before each attempt to load the list.
  const refuse = () => phone.answerNext({ path: '/v1/webapi/broadcastrecord/findAll', body: { code: 500 } });
  await phone.signIn('principal');
  await chooseTerminals(phone, '南门');
  await phone.device('back');
  await phone.open('BroadcastPage');
  await phone.tap('广播校歌');
  await phone.answer('确定');
  // The broadcast is running at this point, so the refusal shows an error within the page. Closing
  // it would take away the button to stop the broadcast.
  await refuse();
  await front.getByRole('tab', { name: '我的录音' }).tap();
  await expect(front.getByRole('alert')).toBeVisible();
  await phone.tap('停止');
  await phone.answer('确定');
  await phone.expectToast('广播已停止');
  // Waits longer than the two seconds after which a refusal closes the page.
  await page.waitForTimeout(2100);
  await refuse();
  await phone.tap('重新加载');
  await phone.expectToast('抱歉：操作失败，请重试');
  await expect(page.locator('app-broadcast-page')).toHaveCount(0);
});
