import { TestBed } from '@angular/core/testing';
import { SIGNED_ELSEWHERE, UtilService } from './util.service';

describe('the toast', () => {
  let util: UtilService;

  /** Puts the app into the foreground, or into the background. */
  function show(app: boolean): void {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(!app);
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

  it('stays until the app has been in the foreground for two seconds without a break', () => {
    show(false);
    util.presentToast('提交成功');
    vi.advanceTimersByTime(60_000);
    for (const seen of [1000, 1999]) {
      show(true);
      vi.advanceTimersByTime(seen);
      show(false);
      vi.advanceTimersByTime(60_000);
      expect(util.toast()).toBe('提交成功');
    }
    show(true);
    vi.advanceTimersByTime(2000);
    expect(util.toast()).toBe('');
  });

  it('is followed by the failure of a background load, unless the user tries again', () => {
    for (const again of [false, true]) {
      util.presentToast('提交成功');
      util.presentLoadFailure('网络连接失败');
      expect(util.toast()).toBe('提交成功');
      if (again) util.dismissToast();
      vi.advanceTimersByTime(2000);
      expect(util.toast()).toBe(again ? '' : '加载失败：网络连接失败');
      vi.advanceTimersByTime(2000);
      expect(util.toast()).toBe('');
    }
  });

  it('stays for another two seconds if a load fails again', () => {
    for (const time of [1500, 1500]) {
      util.presentLoadFailure('网络连接失败');
      vi.advanceTimersByTime(time);
      expect(util.toast()).toBe('加载失败：网络连接失败');
    }
  });

  it('is not replaced or hidden while it says that the sign-in has ended', () => {
    util.presentToast('提交成功');
    util.presentLoadFailure('网络连接失败');
    util.presentToast(SIGNED_ELSEWHERE);
    util.presentToast('网络连接失败');
    util.presentLoadFailure('网络连接失败');
    util.dismissToast();
    expect(util.toast()).toBe(SIGNED_ELSEWHERE);
    vi.advanceTimersByTime(2000);
    expect(util.toast()).toBe('');
  });
});
