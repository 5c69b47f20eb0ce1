import { TestBed } from '@angular/core/testing';
import { OTHER_APPS } from '../device/other-apps';
import { PhoneCallService } from './phone-call.service';
import { UtilService } from './util.service';

it.each([
  { phone: 'an iPhone whose user has cancelled', ios: true, dials: true, told: 0 },
  { phone: 'an iPad without a dialler', ios: true, dials: false, told: 1 },
  { phone: 'an Android phone', ios: false, dials: true, told: 1 },
])('a call that $phone doesn’t open is reported $told times', async ({ ios, dials, told }) => {
  const ask = vi.fn();
  const apps = { open: async () => false, has: async () => dials };
  TestBed.configureTestingModule({
    providers: [
      { provide: OTHER_APPS, useValue: async () => apps },
      { provide: UtilService, useValue: { ask, isIos: () => ios } },
    ],
  });
  await TestBed.inject(PhoneCallService).dial('110');
  expect(ask).toHaveBeenCalledTimes(told);
});
