/*
 * Tests how the profile service answers permission checks and which relation it selects as pages
 * open and close. Permissions are looked up under a relation's `domainUserId`, so the fixtures use
 * short names as keys. The second group drives the service through a signal that stands for the
 * front page, and flushes effects after each change. It then compares the relation of the page
 * with that of the tabs.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BADGE } from './device/badge';
import { ProfileService, type OwnRelation, type Relation, type Role } from './profile.service';

let profile: ProfileService;
beforeEach(() => {
  // The stub for `BADGE` must be registered before the first `inject`, because TestBed accepts no
  // more providers afterwards.
  TestBed.configureTestingModule({
    providers: [{ provide: BADGE, useValue: async () => ({ set: async () => undefined }) }],
  });
  profile = TestBed.inject(ProfileService);
});
afterEach(() => profile.clear());

describe('local permission checks', () => {
  // Only `domainUserId` matters for these checks, hence the cast. Without an argument, no relation
  // is selected.
  const actAs = (domainUserId?: string) => profile.setCurrentRet(domainUserId ? ({ domainUserId } as Relation) : null);
  beforeEach(() => {
    profile.setPermissions({ teacher: { data: ['danger:create', 'leave:*'] }, head: { data: ['*:*'] }, guest: {} });
  });

  it('keeps the permissions signal unchanged if equal permissions are set', () => {
    // The clone is equal but not identical, and `toBe` compares identity, so the setter has to
    // compare contents and keep the old object.
    const before = profile.permissions();
    profile.setPermissions(structuredClone(before));
    expect(profile.permissions()).toBe(before);
  });

  // Only `*:*` acts as a wildcard: `leave:*` matches itself but not `leave:read`. An entry without
  // `data`, a missing entry and no relation all grant nothing.
  it.each([
    ['teacher', 'danger:create', true],
    ['teacher', 'leave:read', false],
    ['teacher', 'leave:*', true],
    ['head', 'anything:at-all', true],
    ['guest', 'danger:create', false],
    ['stranger', 'danger:create', false],
    [undefined, 'danger:create', false],
  ])('%s has the permission %s: %s', (member, code, held) => {
    actAs(member);
    expect(profile.checkPermission(code)).toBe(held);
  });

  it('finds a permission of another relation with allDomain, but not after signing out', () => {
    actAs('guest');
    // The guest holds nothing, so this match comes from the entries of the other relations.
    expect(profile.checkPermission('danger:create', true)).toBe(true);
    profile.clear();
    expect(profile.checkPermission('danger:create', true)).toBe(false);
  });
});

describe('a user with several roles', () => {
  /** Creates a relation from a school and a role, such as "primary STAFF". */
  const relation = (member: string): Relation => {
    const [domain = '', userType = ''] = member.split(' ');
    // `id` equals the input string, so expectations can name a relation as "primary STAFF".
    return { id: member, domainUserId: member, domain, userType, name: '', domainInfo: { id: domain, name: domain } };
  };
  const relations = ['primary STAFF', 'primary PATRIARCH', 'middle STAFF', 'middle PATRIARCH'].map(relation);
  const staff: Role = ({ userType }) => userType === 'STAFF';
  const family: Role = ({ userType }) => userType !== 'STAFF';
  // Depends on the permissions set in `beforeEach`, where only "primary PATRIARCH" holds this one.
  const dispatches: Role = (_, rights) => rights.includes('bullying:dispatch');
  const frontRelation = signal<OwnRelation | undefined>(undefined);

  /** Opens a page in a relation, or returns to the tabs. */
  const show = (member?: string) => {
    // The outer signal tells which page is in front, the inner one in which relation that page
    // acts. The page can therefore change its relation while it stays in front.
    frontRelation.set(member ? signal<Relation | null>(relation(member)) : undefined);
    // Flushes effects after each page. Otherwise, they would see only the last of several pages
    // opened in a row.
    TestBed.tick();
  };
  const onTabs = () => {
    show();
    return profile.currentRet()?.id;
  };

  beforeEach(() => {
    // The signal is shared by the whole group, so a page left open by one test would leak into the
    // next.
    frontRelation.set(undefined);
    profile.followFrontPage(frontRelation);
    profile.setToken('signed in');
    profile.setRelationArr(relations);
    profile.setPermissions({ 'primary PATRIARCH': { data: ['bullying:dispatch'] } });
  });

  it.each<[now: string, school: string, role: Role | undefined, as: string]>([
    ['primary PATRIARCH', 'primary', staff, 'primary STAFF'],
    ['primary PATRIARCH', 'primary', family, 'primary PATRIARCH'],
    ['primary STAFF', 'primary', undefined, 'primary STAFF'],
    ['primary STAFF', 'primary', dispatches, 'primary PATRIARCH'],
    ['primary STAFF', 'middle', staff, 'middle STAFF'],
    ['primary STAFF', 'middle', undefined, 'middle PATRIARCH'],
    // In the middle school, the user has no relation that can dispatch.
    ['middle STAFF', 'middle', dispatches, 'middle STAFF'],
    // The user has no relation in the nursery.
    ['primary STAFF', 'nursery', staff, 'primary STAFF'],
    // A station user can act in a school without having a relation there.
    ['nursery STATION', 'nursery', staff, 'nursery STATION'],
    ['nursery STATION', 'middle', staff, 'middle STAFF'],
  ])('as %s, relationIn finds the relation for the %s school and the role', (now, school, role, as) => {
    // This relation needn't be in the list, as the "nursery STATION" rows show.
    profile.setCurrentRet(relation(now));
    expect(profile.relationIn(school, role)?.id).toBe(as);
  });

  // The tabs follow a page to another school. They take the role that they last had there, or else the page's role.
  it.each<[before: string, pages: string[], after: string]>([
    ['primary PATRIARCH', ['primary STAFF'], 'primary PATRIARCH'],
    ['primary PATRIARCH', ['middle STAFF'], 'middle STAFF'],
    ['primary PATRIARCH', ['middle STAFF', 'primary STAFF'], 'primary PATRIARCH'],
    ['primary PATRIARCH', ['middle STAFF', 'primary STAFF', 'middle PATRIARCH'], 'middle STAFF'],
    ['nursery STATION', ['primary STAFF', 'nursery STATION'], 'nursery STATION'],
  ])('if the tabs act as %s and the user opens pages as %s, the tabs then act as %s', (before, pages, after) => {
    profile.setCurrentRet(relation(before));
    // In the fourth row, the tabs go from "primary PATRIARCH" to "middle STAFF", back to "primary
    // PATRIARCH", and end as "middle STAFF", although the last page acts as "middle PATRIARCH".
    pages.forEach(show);
    expect(onTabs()).toBe(after);
  });

  it('on a page, setCurrentRet also changes the tabs’ role in the school, but switchRelation doesn’t', () => {
    profile.setCurrentRet(relation('middle STAFF'));
    // Lets effects see "middle STAFF" before the next selection replaces it; the switch to the
    // middle school below expects this role.
    TestBed.tick();
    profile.setCurrentRet(relation('primary PATRIARCH'));
    show('primary STAFF');
    const profileOfPage = profile.actingIn(frontRelation()!);
    const former = profileOfPage.currentRet();
    // The promise isn't awaited, so the next line also requires that both relations change
    // synchronously.
    void profileOfPage.changeDomain('middle');
    expect([profileOfPage.currentRet()?.id, profile.currentRet()?.id]).toEqual(['middle STAFF', 'middle STAFF']);
    // The page gets "primary STAFF" back, but the tabs return to their own role in that school,
    // "primary PATRIARCH".
    profileOfPage.switchRelation(former);
    expect([profileOfPage.currentRet()?.id, onTabs()]).toEqual(['primary STAFF', 'primary PATRIARCH']);

    show('primary PATRIARCH');
    profile.actingIn(frontRelation()!).setCurrentRet(relation('primary STAFF'));
    expect(onTabs()).toBe('primary STAFF');
  });

  it('a removed relation is deselected, even if a page is open in it', () => {
    profile.setCurrentRet(relation('primary STAFF'));
    show('primary STAFF');
    // Drops "primary STAFF", the first entry, while the page and the tabs both act in it.
    profile.setRelationArr(relations.slice(1));
    TestBed.tick();
    // The first value is read with the page still in front, the second after `onTabs` has closed
    // it. `?.id` turns the null relation into undefined.
    expect([profile.currentRet(), onTabs()]).toEqual([null, undefined]);
  });

  it('no relation is selected after signing out', () => {
    profile.setCurrentRet(relation('primary STAFF'));
    profile.clear();
    expect(profile.currentRet()).toBeNull();
  });
});
