/*
 * Checks the volume, time, name and address helpers with tables of cases, then runs `Loudspeakers`
 * against mocks of `BroadcastService` and `PermissionService`. The tests of the class get their
 * instance from `loudspeakersOf`, which signs a member in and awaits `prepareConsole`, so the
 * zones have been requested before a test goes on. Fake timers drive both the clock and the
 * interval that ends a broadcast. Single replies are replaced to act out refusals, lost
 * connections and late answers.
 */
import { TestBed } from '@angular/core/testing';
import { PermissionService } from '../../core/dialogs/permission.service';
import { ProfileService, type Relation } from '../../core/profile.service';
import type { Reply } from '../../core/requests/api.service';
import { BroadcastService, addressOf, type Piece, type PlayLog } from './broadcast.service';
import { Loudspeakers, counter, estimateVolume } from './loudspeakers';
import { lengthText, shortName } from './texts';

// In the first case, 0 is dropped as muted, the mean 14.5 is rounded to 15, and 15 + 10 - 5 gives
// 20. A mean of 100 stays as it is, and without a usable number there is no estimate.
it.each([
  [[12, '17', 0], 20],
  [[30, 30], 40],
  [[4], 10],
  [[91], 100],
  [[100, 100], 100],
  [[0, 'x'], undefined],
])('the estimate for the volumes %j is %s', (volumes, estimate) => {
  expect(estimateVolume(volumes.map((volume) => ({ address: '', name: '', volume })))).toBe(estimate);
});

// The counter adds 100 ms, rounds down and adds one second: 990 ms becomes 1090 ms, so 1 + 1 = 2.
// A start in the future counts as zero, and minutes run on past 59.
it.each([
  [-120_000, '00:01'],
  [0, '00:01'],
  [990, '00:02'],
  [59_000, '01:00'],
  [(65 * 60 + 3) * 1000, '65:04'],
])('after %d ms, the counter shows %s', (elapsed, text) => expect(counter(5, 5 + elapsed)).toBe(text));

// Unlike the counter, a length gets a part for hours from 3600 seconds on: 3725 is 3600 + 2 * 60 +
// 5.
it.each([
  [59, '00:59'],
  ['60', '01:00'],
  [3599, '59:59'],
  [3725, '01:02:05'],
  [7200, '02:00:00'],
  [undefined, ''],
])('a length of %s seconds is shown as "%s"', (length, text) => expect(lengthText(length)).toBe(text));

// Only the last underscore and what follows are cut, and a leading underscore stays because the
// name would otherwise be empty.
it.each([
  ['校歌_1693526402', '校歌'],
  ['a_b_1', 'a_b'],
  ['_校歌', '_校歌'],
])('the name "%s" is shown as "%s"', (name, short) => expect(shortName(name)).toBe(short));

it.each([
  [{ serverAddress: 'http://10.0.0.1/', serverPort: 8558 }, 'http://10.0.0.1:8558'],
  [{ serverAddress: 'http://10.0.0.1' }, 'http://10.0.0.1'],
])('the configuration %j leads to the address %s', (config, address) => expect(addressOf(config)).toBe(address));

describe('the loudspeakers of a school', () => {
  const ok = <T>(data: T): Reply<T> => ({ ok: true, data });
  // The two failures differ only in `refused`: a refusal makes `Loudspeakers` sign in and send
  // again, a lost connection is returned at once.
  const refused: Reply<never> = { ok: false, refused: true, status: 1, message: '' };
  const lost: Reply<never> = { ...refused, refused: false };
  const terminal = (address: string) => ({ address, name: address, volume: 30 });
  const song: Piece = { kind: 'music', id: 1, name: '校歌', url: 'a', length: 60 };
  const service = {
    server: vi.fn(async () => ok('http://primary')),
    signIn: vi.fn(async () => ok(null)),
    zones: vi.fn(async (): Promise<Reply<unknown>> => ok([])),
    play: vi.fn(async (): Promise<Reply<string>> => ok('handle')),
    speak: vi.fn(async () => ok(null)),
    stop: vi.fn(async (): Promise<Reply<unknown>> => ok(null)),
    volume: vi.fn(async (): Promise<Reply<unknown>> => ok(null)),
    lastLog: vi.fn(async (): Promise<Reply<Partial<PlayLog>>> => ok({})),
    openLog: vi.fn(async () => ok({ id: 7 })),
    closeLog: vi.fn(async () => ok(null)),
  };
  const permission = { requestLocalNetwork: vi.fn(async () => false) };
  // `Loudspeakers` keeps its instances in static fields, which outlive `resetTestingModule`. Only
  // a new token empties them, so this count must go on across tests.
  let signIns = 0;

  /** Returns the loudspeakers for a member. By default, `token` is new, as after a new sign-in to the app. */
  async function loudspeakersOf(domain = 'primary', token = `${++signIns}`, member = 1): Promise<Loudspeakers> {
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({
      providers: [
        { provide: BroadcastService, useValue: service },
        { provide: PermissionService, useValue: permission },
      ],
    });
    // The token and the relation must be set before `Loudspeakers` is injected: its factory picks
    // the instance by them, and a new instance copies both.
    const profile = TestBed.inject(ProfileService);
    profile.setToken(token);
    profile.setCurrentRet({ domain, domainUserId: `${domain}-${member}` } as Relation);
    const speakers = TestBed.inject(Loudspeakers);
    await speakers.prepareConsole();
    return speakers;
  }

  beforeEach(() => {
    vi.useFakeTimers({ now: 1_800_000_000_000 });
    vi.clearAllMocks();
    localStorage.clear();
    // The space in "1 " and the terminal "2" in both zones are there to test trimming and
    // duplicates.
    const zones = [{ name: '甲', itcTerminalList: [terminal('1 '), terminal('2')] }, { name: '乙', itcTerminalList: [terminal('2')] }]; // prettier-ignore
    service.zones.mockResolvedValue(ok(zones));
  });
  afterEach(() => vi.useRealTimers());

  it('play on the chosen terminals, or on all terminals', async () => {
    const primary = await loudspeakersOf();
    expect(primary.targets()).toEqual([]);
    primary.chooseTerminals(['9']);
    expect(primary.targets()).toEqual([]);
    // One listed terminal is enough for the whole choice to count, including the unlisted "9".
    // With "9" alone, there are no targets.
    primary.chooseTerminals(['2', '9']);
    expect(primary.targets()).toEqual(['2', '9']);
    expect(primary.chosenTerminals().map(({ name }) => name)).toEqual(['2', '2']);
    primary.allSchool.set(true);
    expect(primary.targets()).toEqual(['1', '2']);

    expect((await loudspeakersOf('middle', `${signIns}`)).targets()).toEqual([]);
    // another relation of the same user to the same school
    expect(await loudspeakersOf('primary', `${signIns}`, 2)).toBe(primary);
    // as after a restart of the app, a new instance restores the chosen terminals from `localStorage`
    const again = await loudspeakersOf();
    expect(again).not.toBe(primary);
    expect(again.targets()).toEqual(['2', '9']);
    service.zones.mockResolvedValue(refused);
    again.allSchool.set(true);
    await again.prepareConsole();
    expect([again.targets(), again.allSchool()]).toEqual([[], false]);
    // One sign-in each for `primary`, `middle` and `again`, and a fourth after the refused zones.
    // The second member shares the instance of `primary`, which is still signed in.
    expect(service.signIn).toHaveBeenCalledTimes(4);
    expect(await again.play(song)).toBeUndefined();
    expect(service.play).not.toHaveBeenCalled();
  });

  it('receive each new volume, even if it equals the estimate', async () => {
    const speakers = await loudspeakersOf();
    speakers.chooseTerminals(['1']);
    await speakers.play(song);
    expect(speakers.volume()).toBe(40);
    service.volume.mockResolvedValueOnce(lost);
    await speakers.setVolume(70);
    expect(speakers.volume()).toBe(40);
    // The 40 on display is only an estimate that the server never accepted, so it must be sent.
    await speakers.setVolume(40);
    // This request fails after 100 ms, when 60 is already wanted. The failure must not reset the
    // volume, and the second 60 isn't sent because the first was accepted.
    service.volume.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 100, lost)));
    void speakers.setVolume(50);
    await vi.advanceTimersByTimeAsync(50);
    void speakers.setVolume(60);
    void speakers.setVolume(60);
    await vi.advanceTimersByTimeAsync(50);
    // Now there is an accepted volume, so the failure leads back to 60 and not to the estimate of
    // 40.
    service.volume.mockResolvedValueOnce(lost);
    await speakers.setVolume(90);
    expect(speakers.volume()).toBe(60);
    expect(service.volume.mock.calls.map((call: unknown[]) => call[2])).toEqual([70, 40, 50, 60, 90]);
  });

  it('end a broadcast as planned, and close its log only after a stop', async () => {
    const speakers = await loudspeakersOf();
    speakers.chooseTerminals(['1']);
    await speakers.play(song);
    // The 60 seconds end with the tick at 60,000 ms. A planned end sends nothing, so the log stays
    // open.
    vi.advanceTimersByTime(59_000);
    expect(speakers.elapsed()).toBe('01:00');
    vi.advanceTimersByTime(1000);
    expect(speakers.running()).toBeUndefined();
    expect(service.closeLog).not.toHaveBeenCalled();

    let open = (_: Reply<{ id: number }>): void => undefined;
    // Holds back the log's id until the broadcast has been stopped and another one has started.
    service.openLog.mockReturnValueOnce(new Promise((resolve) => (open = resolve)));
    // A length of 0 means no planned end, so the broadcast is still running a day later.
    await speakers.play({ ...song, length: 0 });
    vi.advanceTimersByTime(86_400_000);
    // Both calls get the same broadcast, but the first sets `stopping` before it waits, so the
    // second sends nothing.
    await Promise.all([speakers.stop(speakers.running()!), speakers.stop(speakers.running()!)]);
    expect(service.stop).toHaveBeenCalledOnce();
    await speakers.play(song);
    open(ok({ id: 8 }));
    await vi.advanceTimersByTimeAsync(0);
    // The late id closes log 8 of the stopped broadcast, not log 7 of the new one.
    expect(service.closeLog.mock.calls).toEqual([[8]]);
    expect(speakers.isOnAir(song)).toBe(true);
  });

  it.each<[{ logStatus?: number; secondsLeft?: number }, string | undefined]>([
    [{ logStatus: 1, secondsLeft: 300 }, '65:04'],
    [{ logStatus: 0, secondsLeft: 300 }, undefined],
    [{ logStatus: 1, secondsLeft: -1 }, undefined],
    [{}, undefined],
  ])('given the last log %j, show the time %s', async ({ secondsLeft = 0, ...log }, elapsed) => {
    const now = Date.now();
    // `createTime` is in seconds and `playLength` in milliseconds. The start lies 3903 seconds
    // back, and the counter begins at one, hence 3904 seconds or "65:04".
    const left = {
      ...log,
      id: 3,
      logHashKey: 'left',
      createTime: now / 1000 - 65 * 60 - 3,
      playLength: now + secondsLeft * 1000,
    };
    service.lastLog.mockResolvedValueOnce(ok(left));
    const speakers = await loudspeakersOf();
    // `elapsed` gives a text even without a broadcast, so `running` is checked first.
    expect(speakers.running() && speakers.elapsed()).toBe(elapsed);
  });

  it('ask for the network permission first, and sign in even without it', async () => {
    expect((await loudspeakersOf()).signedIn()).toBe(true);
    expect(permission.requestLocalNetwork).toHaveBeenCalledBefore(service.signIn);
  });

  it.each(['zones', 'play', 'stop', 'volume'] as const)('sign in again (only once) if %s is refused', async (name) => {
    const speakers = await loudspeakersOf();
    speakers.chooseTerminals(['1']);
    const run = {
      zones: () => speakers.readZones(),
      play: () => speakers.play(song),
      stop: () => speakers.stop(speakers.running()!),
      volume: () => speakers.setVolume(50),
    };
    // `stop` and `setVolume` need a running broadcast, whereas `play` does nothing during one.
    if (name === 'stop' || name === 'volume') await speakers.play(song);
    // The first run is refused before and after its new sign-in and gives up. The second is
    // refused once and then succeeds. With the sign-in at the start, that makes three.
    service[name].mockResolvedValueOnce(refused).mockResolvedValueOnce(refused);
    expect(await run[name]()).toMatchObject({ ok: false });
    service[name].mockResolvedValueOnce(refused);
    expect(await run[name]()).toMatchObject({ ok: true });
    expect(service.signIn).toHaveBeenCalledTimes(3);
  });

  it('play nothing after the user has signed out', async () => {
    const speakers = await loudspeakersOf();
    // The instance keeps the token it was created with, and compares it before each request.
    TestBed.inject(ProfileService).setToken('somebody else');
    expect(await speakers.speak('a', ['1'])).toMatchObject({ ok: false });
    expect(service.speak).not.toHaveBeenCalled();
  });

  it('ignore an old log that arrives after a new broadcast', async () => {
    const speakers = await loudspeakersOf();
    speakers.chooseTerminals(['1']);
    let answer = (_: Reply<Partial<PlayLog>>): void => undefined;
    service.lastLog.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    await speakers.prepareConsole();
    await speakers.play(song);
    // After the stop nothing is running, and the old log has another key than the stopped
    // broadcast. Only the changed `startCount` shows that the log is out of date.
    await speakers.stop(speakers.running()!);
    answer(ok({ id: 3, logStatus: 1, logHashKey: 'left', playLength: Date.now() + 60_000 }));
    await vi.advanceTimersByTimeAsync(0);
    expect(speakers.running()).toBeUndefined();
  });
});
