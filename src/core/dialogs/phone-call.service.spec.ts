/*
 * Checks when a failed call leads to an alert. `open` fails in all three cases, which differ in
 * the platform and in whether `has` finds a dialler.
 */
import { TestBed } from '@angular/core/testing';
import { OTHER_APPS } from '../device/other-apps';
import { PhoneCallService } from './phone-call.service';
import { UtilService } from './util.service';

it.each([
  { phone: 'an iPhone whose user taps "取消"', ios: true, dials: true, alerts: 0 },
  { phone: 'an iPad without a dialler', ios: true, dials: false, alerts: 1 },
  { phone: 'an Android phone', ios: false, dials: true, alerts: 1 },
])('after a failed call, $phone shows $alerts alerts', async ({ ios, dials, alerts }) => {
  const ask = vi.fn();
  const apps = { open: async () => false, has: async () => dials };
  TestBed.configureTestingModule({
    providers: [
      { provide: OTHER_APPS, useValue: async () => apps },
      { provide: UtilService, useValue: { ask, isIos: () => ios } },
    ],
  });
  // With a dialler, iOS failures count as cancelled by the user and stay silent. Android shows the
  // alert even though a dialler exists.
  await TestBed.inject(PhoneCallService).dial('110');
  expect(ask).toHaveBeenCalledTimes(alerts);
});
