/*
 * Checks that alarms reach the server once, only when they should, and that the user learns
 * whether they arrived. The alarm journeys watch or hold the messages of the app's socket, while
 * the others cover the dialler, the microphone and the pages that a production build hides.
 * Listeners and routes for the socket or the scripts are set before the sign-in, because that
 * loads the app; replacements inside the page come after it, because loading would discard them.
 */
import { deployment } from '../src/core/deployment';
import { expect, test } from './app.ts';

test('past alarms are listed, and a tap on an alarm contact opens the dialler, even offline', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('guard');
  const called = await phone.interceptLinks();
  await phone.openApp('警情预警');
  await expect(front.getByText('报警时间').first()).toBeVisible();
  await phone.device('back');
  await phone.openApp('一键报警');
  await expect(front.getByRole('button', { name: '急诊值班室' })).toBeVisible();
  // The contacts must have finished loading before the connection is cut.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await phone.tap('急诊值班室');
  await expect.poll(called).toEqual(['tel:0579-82204420']);
});

test('an alarm is sent only with the right code and a connection', async ({ phone }) => {
  const { front, page } = phone;
  const sent: unknown[] = [];
  page.on('websocket', (channel) =>
    channel.on('framesent', ({ payload }) => {
      // Socket.IO marks an event with "42" in front of its JSON. `42["join","primary-teacher"]` is
      // recorded as `["join","primary-teacher"]`, while pings and handshakes are skipped.
      if (`${payload}`.startsWith('42')) sent.push(JSON.parse(`${payload}`.slice(2)));
    }),
  );
  const code = front.getByLabel('请输入密码');
  const confirm = front.getByRole('button', { name: '确定' });
  await phone.signIn('teacher');
  await phone.tab('我的');
  await phone.tap('实验室');
  await phone.tap('一键报警');
  const online = () => expect.poll(() => page.evaluate(async () => (await service('socket')).online())).toBe(true);
  await online();

  await phone.tap('反恐警报');
  // The trailing space alone makes the code wrong, so the app must not trim it.
  await code.fill(`${deployment.alarmCode} `);
  await confirm.tap();
  await phone.expectToast('密码错误，请重新输入');
  await expect(code).toHaveValue('');
  await code.fill(deployment.alarmCode!);
  // Closes the connection under the app. The alarm must then be refused rather than queued, and
  // the code stays in the field for the next attempt.
  await page.evaluate(async () => (await service('socket')).socket.io.engine.close());
  await confirm.tap();
  await phone.expectToast('服务器连接中，请稍等');
  await online();
  // A double tap must send a single alarm, as the list at the end confirms.
  await confirm.dblclick();
  await phone.expectToast('发送成功');

  await phone.tap('其他');
  await front.getByLabel('标题').fill('燃气泄漏');
  await code.fill(deployment.alarmCode!);
  await confirm.tap();
  await phone.expectToast('请输入警报内容');
  await front.getByLabel('警报标语').fill('食堂燃气泄漏，请远离食堂');
  await confirm.tap();
  await phone.expectToast('发送成功');
  // The second "join" comes from the reconnection. The wrong code, the lost connection and the
  // missing text have left no message.
  expect(sent).toEqual([
    ['join', 'primary-teacher'],
    ['join', 'primary-teacher'],
    ['sentToServer', { type: 2, title: '', message: '' }],
    ['sentToServer', { type: 5, title: '燃气泄漏', message: '食堂燃气泄漏，请远离食堂' }],
  ]);
});

test('a warning appears if the server doesn’t confirm an alarm, even after the user has left the page', async ({
  phone,
}) => {
  const { front, page } = phone;
  const heldReplies: (() => void)[] = [];
  const openChannels = new Set<unknown>();
  await page.routeWebSocket(/socket\.io/, (channel) => {
    openChannels.add(channel);
    const relay = channel.connectToServer();
    // Holds back the server's events but passes everything else on, so the connection stays alive
    // while an alarm looks unconfirmed.
    relay.onMessage((message) => {
      if (`${message}`.startsWith('42')) heldReplies.push(() => channel.send(message));
      else channel.send(message);
    });
    // With an `onClose` handler, Playwright no longer passes the closing on by itself, so the
    // server's side is closed here.
    channel.onClose(() => {
      openChannels.delete(channel);
      void relay.close();
    });
  });
  // Returns once the server's reply is held, which proves that the alarm arrived there. Raising
  // two alarms leaves two replies waiting.
  const raise = async () => {
    const before = heldReplies.length;
    await expect.poll(() => page.evaluate(async () => (await service('socket')).online())).toBe(true);
    await phone.tap('火灾警报');
    await front.getByLabel('请输入密码').fill(deployment.alarmCode!);
    await phone.tap('确定');
    await expect.poll(() => heldReplies.length).toBe(before + 1);
  };
  // Releases the newest held reply; older ones stay held.
  const confirmAlarm = async () => {
    heldReplies.pop()!();
    await phone.expectToast('发送成功');
  };
  const expectUnconfirmed = () =>
    expect(page.getByRole('status')).toHaveText('警报可能没有送达，请重试或直接拨打电话', { timeout: 7000 });
  await phone.signIn('teacher');
  await phone.open('SocketPage');
  await raise();
  // The reply comes after the warning here, and a late confirmation must still be shown.
  await expectUnconfirmed();
  await confirmAlarm();

  await raise();
  await phone.device('back');
  await phone.open('SocketPage');
  await confirmAlarm();

  // Only one of two alarms is confirmed.
  await raise();
  await raise();
  await phone.device('back');
  await confirmAlarm();
  await expectUnconfirmed();
  // Once nothing is pending and the page has been left, the app must close its connection.
  await expect.poll(() => openChannels.size).toBe(0);
});

test('live speech stops using the microphone when another page opens', async ({ phone }) => {
  const { front, page } = phone;
  await phone.signIn('teacher');
  await page.evaluate(() => {
    // Supplies a silent stream instead of a real microphone and keeps it on `window`, where the
    // test can later read the state of its track.
    const { stream } = new AudioContext().createMediaStreamDestination();
    navigator.mediaDevices.getUserMedia = async () => stream;
    Object.assign(window, { stream });
  });
  await phone.open('BroadcastLivePage');
  await phone.tap('喊话');
  await expect(front.getByText('已连接，请讲话')).toBeVisible();
  await expect(front.getByText('00:00:01')).toBeVisible();
  await phone.open('LaboratoryPage');
  const state = () =>
    page.evaluate(() => (window as unknown as { stream: MediaStream }).stream.getTracks()[0]?.readyState);
  await expect.poll(state).toBe('ended');
});

test('a production build can’t open the laboratory pages', async ({ phone }) => {
  const { front, page } = phone;
  await page.route('**/*.js', async (route) => {
    const response = await route.fetch();
    // Turns the served scripts into a production build by changing the flag's text. The spelling
    // must match the one in the scripts.
    const body = (await response.text()).replace('isProdution: false', 'isProdution: true');
    await route.fulfill({ response, body });
  });
  await phone.signIn('teacher');
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await phone.tab('我的');
  // Waits for a button that must be there, since the hidden one would also be absent from a page
  // that hasn't rendered yet.
  await expect(front.getByRole('button', { name: '设置' })).toBeVisible();
  await expect(front.getByRole('button', { name: '实验室' })).toBeHidden();
  for (const name of ['LaboratoryPage', 'SocketPage', 'SocketMessagePage', 'BroadcastLivePage', 'RecordsManagePage'])
    expect(await phone.open(name), name).toBe(false);
});
