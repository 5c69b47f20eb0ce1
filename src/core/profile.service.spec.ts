import { TestBed } from '@angular/core/testing';
import { BADGE } from './device/badge';
import { ProfileService, type Relation } from './profile.service';

describe('local permission checks', () => {
  let profile: ProfileService;
  const actAs = (domainUserId?: string) => profile.setCurrentRet(domainUserId ? ({ domainUserId } as Relation) : null);
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: BADGE, useValue: async () => ({ set: async () => undefined }) }],
    });
    profile = TestBed.inject(ProfileService);
    profile.setPermissions({ teacher: { data: ['danger:create', 'leave:*'] }, head: { data: ['*:*'] }, guest: {} });
  });
  afterEach(() => profile.clear());

  it('takes the same rights, asked for again, for no change', () => {
    const before = profile.permissions();
    profile.setPermissions(structuredClone(before));
    expect(profile.permissions()).toBe(before);
  });

  it.each([
    ['teacher', 'danger:create', true],
    ['teacher', 'leave:read', false],
    ['teacher', 'leave:*', true],
    ['head', 'anything:at-all', true],
    ['guest', 'danger:create', false],
    ['stranger', 'danger:create', false],
    [undefined, 'danger:create', false],
  ])('%s holds %s: %s', (member, code, held) => {
    actAs(member);
    expect(profile.checkPermission(code)).toBe(held);
  });

  it('asks all relations when told to, and none after the sign-out', () => {
    actAs('guest');
    expect(profile.checkPermission('danger:create', true)).toBe(true);
    profile.clear();
    expect(profile.checkPermission('danger:create', true)).toBe(false);
  });
});
