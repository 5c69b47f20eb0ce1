/*
 * Tests how long the toast stays and what may replace it, with fake timers and a simulated
 * `document.hidden`. The tests move the clock by hand, so each expectation holds for an exact
 * moment.
 */
import { TestBed } from '@angular/core/testing';
import { SIGNED_ELSEWHERE, UtilService } from './util.service';

describe('the toast', () => {
  let util: UtilService;

  function setForeground(visible: boolean): void {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(!visible);
    // The service looks at `document.hidden` only when it restarts its timer, so the new value has
    // no effect without this event.
    document.dispatchEvent(new Event('visibilitychange'));
  }

  beforeEach(() => {
    vi.useFakeTimers();
    util = TestBed.inject(UtilService);
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('disappears after two uninterrupted seconds in the foreground', () => {
    setForeground(false);
    util.presentToast('提交成功');
    vi.advanceTimersByTime(60_000);
    // Together, 1000 and 1999 ms exceed two seconds, yet the toast stays, because each return to
    // the foreground starts the time anew.
    for (const seen of [1000, 1999]) {
      setForeground(true);
      vi.advanceTimersByTime(seen);
      setForeground(false);
      vi.advanceTimersByTime(60_000);
      expect(util.toast()).toBe('提交成功');
    }
    setForeground(true);
    vi.advanceTimersByTime(2000);
    expect(util.toast()).toBe('');
  });

  it('is followed by the message about a load that failed meanwhile, unless the toast is dismissed', () => {
    for (const dismissed of [false, true]) {
      util.presentToast('提交成功');
      util.presentLoadFailure('网络连接失败');
      expect(util.toast()).toBe('提交成功');
      // Dismissing also drops the waiting message, so nothing follows.
      if (dismissed) util.dismissToast();
      vi.advanceTimersByTime(2000);
      expect(util.toast()).toBe(dismissed ? '' : '加载失败：网络连接失败');
      vi.advanceTimersByTime(2000);
      expect(util.toast()).toBe('');
    }
  });

  it('restarts its two seconds if the same load fails again', () => {
    // The second failure comes after 1500 ms and restarts the timer. Otherwise the toast would
    // vanish at 2000 ms, before the check at 3000 ms.
    for (const time of [1500, 1500]) {
      util.presentLoadFailure('网络连接失败');
      vi.advanceTimersByTime(time);
      expect(util.toast()).toBe('加载失败：网络连接失败');
    }
  });

  it('is not replaced or dismissed while it says that the sign-in has ended', () => {
    util.presentToast('提交成功');
    util.presentLoadFailure('网络连接失败');
    util.presentToast(SIGNED_ELSEWHERE);
    util.presentToast('网络连接失败');
    util.presentLoadFailure('网络连接失败');
    util.dismissToast();
    expect(util.toast()).toBe(SIGNED_ELSEWHERE);
    vi.advanceTimersByTime(2000);
    // The load failures reported before and during this toast are dropped, not shown after it.
    expect(util.toast()).toBe('');
  });
});
