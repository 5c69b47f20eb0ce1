import { Injectable, computed, effect, inject, signal, untracked, type WritableSignal } from '@angular/core';
import { BADGE } from './device/badge';
import { sameId } from './texts/texts';

/** One binding of the user to a member of a school. */
export interface Relation {
  id: string;
  domainUserId: string;
  domain: string;
  name: string;
  userType: string;
  domainInfo: { id: string; name: string; type?: unknown; icon?: string };
}

export interface UserProfile {
  id?: string;
  name?: string;
  avatar?: string;
  birthday?: unknown;
  gender?: unknown;
  nickName?: string;
  realName?: string;
  address?: string;
  phone?: string;
  userId?: string;
}

/** The relation in which a page acts. */
export type OwnRelation = WritableSignal<Relation | null>;

/** Tells from a relation, and from the rights that it holds, whether the user does something in this role. */
export type Role = (relation: Relation, rights: readonly string[]) => boolean;

/** Permission codes by member id. */
export type PermissionMap = Record<string, { data?: string[] }>;

/** What the feature pages keep in web storage and a sign-out takes with it. */
const FEATURE_KEYS = [
  'recent',
  'schoolFilterAreaFir',
  'schoolFilterAreaSec',
  'schoolFilterAreaThi',
  'schoolFilterState',
  'schoolFilterType',
  'arealist',
  'arealistDomain',
];

function read(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null');
  } catch {
    return null;
  }
}

/** A signal whose value outlives the run, under its key in web storage. */
class Stored<T> {
  private readonly value: WritableSignal<T>;
  readonly get: () => T;

  constructor(
    private readonly key: string,
    private readonly fallback: T,
  ) {
    this.value = signal((read(key) as T | null) ?? fallback);
    this.get = this.value.asReadonly();
  }

  set(value: T | null): void {
    localStorage.setItem(this.key, JSON.stringify(value));
    this.value.set(value ?? this.fallback);
  }
}

/** Where the two tokens are kept: the phone's key store, or nothing but web storage in a browser. */
export interface TokenSafe {
  write(key: 'token' | 'busToken', value: string | null): void;
}

/** Who is signed in, and in which relation the user acts. It survives a restart and ends with `clear`. */
@Injectable({ providedIn: 'root' })
export class ProfileService {
  private readonly tokens = { token: signal<string | null>(null), busToken: signal<string | null>(null) };
  private readonly stored = {
    user: new Stored<UserProfile | null>('user', null),
    relationArr: new Stored<Relation[]>('relationArr', []),
    currentRet: new Stored<Relation | null>('currentRet', null),
    isBind: new Stored('isBind', false),
    isActive: new Stored('isActive', false),
    permissions: new Stored<PermissionMap | null>('permissions', null),
    pushToken: new Stored<string | null>('pushToken', null),
    version: new Stored<string | null>('version', null),
    lastPhone: new Stored('lastPhone', ''),
  };
  private readonly badge = inject(BADGE);
  private safe?: TokenSafe;
  private readonly pageInFront = signal<() => OwnRelation | undefined>(() => undefined);
  private readonly ownOfFront = computed(() => (this.token() ? this.pageInFront()() : undefined));
  /** As whom the user was last in each school, on the tabs. */
  private readonly lastIn = new Map<string, string>();

  readonly token = this.tokens.token.asReadonly();
  readonly busToken = this.tokens.busToken.asReadonly();
  readonly user = this.stored.user.get;
  readonly relationArr = this.stored.relationArr.get;
  /**
   * Where the user is on the tabs. These have no relation of their own: they go on in the school of the page in front, but
   * in the role that the user had there. Who has none any more is asked for one.
   */
  readonly currentRet = computed(() => {
    const [held, own] = [this.stored.currentRet.get(), this.ownOfFront()?.()];
    return !held || !own || own.domain === held.domain ? held : (this.lastRoleIn(own.domain) ?? own);
  });
  readonly isBind = this.stored.isBind.get;
  readonly isActive = this.stored.isActive.get;
  readonly permissions = this.stored.permissions.get;
  readonly pushToken = this.stored.pushToken.get;
  readonly version = this.stored.version.get;

  /** All relations lie in one school: lists then need not name it. */
  readonly isOneSchool = computed(() => new Set(this.relationArr().map((relation) => relation.domain)).size === 1);

  constructor() {
    effect(() => {
      const [held, relation] = [this.stored.currentRet.get(), this.currentRet()];
      if (held) this.lastIn.set(held.domain, held.domainUserId);
      if (relation !== held) untracked(() => this.stored.currentRet.set(relation));
    });
  }

  /** Called once by whoever knows which page is in front. */
  follow(pageInFront: () => OwnRelation | undefined): void {
    this.pageInFront.set(pageInFront);
  }

  /** The same profile for a page with a relation of its own. */
  actingIn(own: OwnRelation): ProfileService {
    return Object.create(this, {
      currentRet: { value: own.asReadonly() },
      enter: { value: (relation: Relation | null) => own.set(relation) },
      setCurrentRet: {
        value: (relation: Relation | null) => {
          own.set(relation);
          if (this.ownOfFront() === own) this.stored.currentRet.set(relation);
        },
      },
    });
  }

  /** Called once before the first page is chosen, with the tokens as the safe held them. */
  useTokenSafe(safe: TokenSafe, held: { token: string | null; busToken: string | null }): void {
    this.safe = safe;
    this.tokens.token.set(held.token);
    this.tokens.busToken.set(held.busToken);
  }

  setToken(token: string | null): void {
    this.keepToken('token', token);
  }

  setBusToken(token: string | null): void {
    this.keepToken('busToken', token);
  }

  /** Lists are read anew when rights change: the same ones, asked for again, mustn't look like others. */
  setPermissions(map: PermissionMap | null): void {
    if (JSON.stringify(map) !== JSON.stringify(this.permissions())) this.stored.permissions.set(map);
  }

  setPushToken(registrationId: string): void {
    this.stored.pushToken.set(registrationId);
  }

  setVersion(version: string): void {
    this.stored.version.set(version);
  }

  /** Merges the given fields into the stored user. */
  setProfile(fields: UserProfile = {}): void {
    this.stored.user.set({ ...this.user(), ...fields });
  }

  /** The current one may be among those that went. */
  setRelationArr(relations: Relation[]): void {
    const isCurrent = ({ id }: Relation) => id === this.stored.currentRet.get()?.id;
    if (this.relationArr().some(isCurrent) && !relations.some(isCurrent)) this.stored.currentRet.set(null);
    this.stored.relationArr.set(relations);
  }

  /** The user's choice: it counts on the tabs, too. */
  setCurrentRet(relation: Relation | null): void {
    this.stored.currentRet.set(relation);
  }

  setBind(bound: boolean): void {
    this.stored.isBind.set(bound);
  }

  setActive(active: boolean): void {
    this.stored.isActive.set(active);
  }

  setLocalPhone(phone: string): void {
    this.stored.lastPhone.set(phone);
  }

  getLogPhone(): string {
    return this.stored.lastPhone.get();
  }

  /** Signs out. The last phone number, the push registration and the version stay. */
  clear(): void {
    this.setToken(null);
    this.setBusToken(null);
    this.stored.user.set(null);
    this.stored.relationArr.set([]);
    this.stored.currentRet.set(null);
    this.stored.isBind.set(false);
    this.stored.isActive.set(false);
    this.stored.permissions.set(null);
    this.lastIn.clear();
    FEATURE_KEYS.forEach((key) => localStorage.removeItem(key));
    void this.badge().then((badge) => badge.set(0));
  }

  /**
   * In which relation the user acts in a school: the one of now, or of the last time on the tabs, unless the role asks
   * for another that the user has there. Of several others it is the last one. Where the user has none, the present one
   * stays.
   */
  relationIn(domain: string, role: Role = () => true): Relation | null {
    const current = this.currentRet();
    const there = this.relationArr().filter((one) => one.domain === domain);
    const last = current?.domain === domain ? current : this.lastRoleIn(domain);
    // A station user acts in schools that are none of the relations.
    if (last && !there.some(({ domainUserId }) => domainUserId === last.domainUserId)) return last;
    if (last) there.push(last);
    return there.findLast((one) => role(one, this.rightsOf(one))) ?? there.at(-1) ?? current;
  }

  /** The same in the present school. */
  relationAs(role?: Role): Relation | null {
    return this.relationIn(this.currentRet()?.domain ?? '', role);
  }

  /** Goes to a school, in that role. What follows from here happens there; on the tabs the user keeps the role of before. */
  changeDomain(domain: string, role?: Role): Promise<true> {
    const relation = this.relationIn(domain, role);
    if (relation !== this.currentRet()) this.enter(relation);
    return Promise.resolve(true);
  }

  /** Goes on in another relation. Unlike with a choice that the user has made, a page leaves the tabs in their role. */
  enter(relation: Relation | null): void {
    this.setCurrentRet(relation);
  }

  private lastRoleIn(domain: string): Relation | undefined {
    const member = this.lastIn.get(domain);
    return this.relationArr().find(({ domainUserId }) => domainUserId === member);
  }

  private rightsOf({ domainUserId }: Relation): readonly string[] {
    return this.permissions()?.[domainUserId]?.data ?? [];
  }

  /** Whether the current relation (or, with `allDomain`, any relation) holds the code. */
  checkPermission(permission: string, allDomain = false): boolean {
    const map = this.permissions() ?? {};
    const member = this.currentRet()?.domainUserId;
    const codes = allDomain
      ? Object.values(map).flatMap((entry) => entry?.data ?? [])
      : (member && map[member]?.data) || [];
    return codes.includes('*:*') || codes.includes(permission);
  }

  /** Whether a record was made by the member that the user acts as. */
  isMine(userId: number | string | undefined): boolean {
    return !!userId && sameId(this.currentRet()?.domainUserId, userId);
  }

  private keepToken(key: 'token' | 'busToken', value: string | null): void {
    this.tokens[key].set(value);
    this.safe?.write(key, value);
  }
}
