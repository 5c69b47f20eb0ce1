import { Injectable, computed, effect, inject, signal, untracked, type WritableSignal } from '@angular/core';
import { BADGE } from './device/badge';
import { sameId } from './texts/texts';

/** The user's membership in a school, in one role. A teacher whose child goes to her school has two relations there. */
export interface Relation {
  id: string;
  domainUserId: string;
  domain: string;
  name: string;
  userType: string;
  domainInfo: { id: string; name: string; type?: unknown; icon?: string };
}

/**
 * Converts a relation from the platform. Keeps only the fields that the app uses. `domainUserId` and `domain` become
 * texts, because they are compared with ids from all services.
 */
export function toRelation({ id, name = '', userType = '', domainInfo: school, ...ids }: Relation): Relation {
  const [domainUserId, domain] = [ids.domainUserId, ids.domain].map((one) => one && `${one}`) as [string, string];
  const domainInfo = school
    ? { id: school.id, name: school.name ?? '', type: school.type, icon: school.icon }
    : { id: domain, name: '' };
  return { id, domainUserId, domain, name, userType, domainInfo };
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

/** The relation in which a page acts. The page can switch it. */
export type OwnRelation = WritableSignal<Relation | null>;

/** Whether a relation with these permission codes has a certain role. */
export type Role = (relation: Relation, rights: readonly string[]) => boolean;

/** Permission codes by the `domainUserId` of a relation. */
export type PermissionMap = Record<string, { data?: string[] }>;

/** Local storage keys of features. Signing out removes them. */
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

/** A signal that keeps its value in local storage. */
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

/** Storage of the tokens: the phone's key store, or local storage in a browser. */
export interface TokenSafe {
  write(key: 'token' | 'busToken', value: string | null): void;
}

/** The signed-in user and the selected school. Both are stored until the user signs out. */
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
  private readonly findFrontRelation = signal<() => OwnRelation | undefined>(() => undefined);
  private readonly frontRelation = computed(() => (this.token() ? this.findFrontRelation()() : undefined));
  /** The `domainUserId` of the tabs' last relation in each school. */
  private readonly lastMembers = new Map<string, string>();

  readonly token = this.tokens.token.asReadonly();
  readonly busToken = this.tokens.busToken.asReadonly();
  readonly user = this.stored.user.get;
  readonly relationArr = this.stored.relationArr.get;
  /**
   * The selected relation, in which the tabs act. If the page in front acts in another school, this becomes the
   * relation in which the tabs last acted there, or else the page's own relation. Null after signing out, or if the
   * selected relation was removed.
   */
  readonly currentRet = computed(() => {
    const held = this.stored.currentRet.get();
    const own = this.frontRelation()?.();
    return !held || !own || own.domain === held.domain ? held : (this.lastRelationIn(own.domain) ?? own);
  });
  readonly isBind = this.stored.isBind.get;
  readonly isActive = this.stored.isActive.get;
  readonly permissions = this.stored.permissions.get;
  readonly pushToken = this.stored.pushToken.get;
  readonly version = this.stored.version.get;

  /** Whether all relations are in one school, so that lists needn't show its name. */
  readonly isOneSchool = computed(() => new Set(this.relationArr().map((relation) => relation.domain)).size === 1);

  constructor() {
    effect(() => {
      const held = this.stored.currentRet.get();
      const relation = this.currentRet();
      if (held) this.lastMembers.set(held.domain, held.domainUserId);
      if (relation !== held) untracked(() => this.stored.currentRet.set(relation));
    });
  }

  /** Sets the function that returns the relation of the page in front. Called once, by `NavService`. */
  followFrontPage(find: () => OwnRelation | undefined): void {
    this.findFrontRelation.set(find);
  }

  /** Returns a `ProfileService` whose `currentRet` is `own`, for a page or for single requests. */
  actingIn(own: OwnRelation): ProfileService {
    return Object.create(this, {
      currentRet: { value: own.asReadonly() },
      switchRelation: { value: (relation: Relation | null) => own.set(relation) },
      setCurrentRet: {
        value: (relation: Relation | null) => {
          own.set(relation);
          if (this.frontRelation() === own) this.stored.currentRet.set(relation);
        },
      },
    });
  }

  /** Sets the storage of the tokens, and the tokens read from it. Called once, before the first page is opened. */
  useTokenSafe(safe: TokenSafe, held: { token: string | null; busToken: string | null }): void {
    this.safe = safe;
    this.tokens.token.set(held.token);
    this.tokens.busToken.set(held.busToken);
  }

  setToken(token: string | null): void {
    this.storeToken('token', token);
  }

  setBusToken(token: string | null): void {
    this.storeToken('busToken', token);
  }

  /** Ignores equal permissions, because lists reload whenever the signal changes. */
  setPermissions(map: PermissionMap | null): void {
    if (JSON.stringify(map) !== JSON.stringify(this.permissions())) this.stored.permissions.set(map);
  }

  setPushToken(registrationId: string): void {
    this.stored.pushToken.set(registrationId);
  }

  setVersion(version: string): void {
    this.stored.version.set(version);
  }

  setProfile(fields: UserProfile = {}): void {
    this.stored.user.set({ ...this.user(), ...fields });
  }

  /** Sets the relations, and deselects the selected one if it was removed. */
  setRelationArr(relations: Relation[]): void {
    const isCurrent = ({ id }: Relation) => sameId(id, this.stored.currentRet.get()?.id);
    if (this.relationArr().some(isCurrent) && !relations.some(isCurrent)) this.stored.currentRet.set(null);
    this.stored.relationArr.set(relations);
  }

  /** Selects a relation. A page selects it for itself, and also for the tabs if the page is in front. */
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
    this.lastMembers.clear();
    FEATURE_KEYS.forEach((key) => localStorage.removeItem(key));
    void this.badge().then((badge) => badge.set(0));
  }

  /**
   * Returns the user's relation in a school, if possible one with the role. Prefers the selected relation, and then the
   * tabs' last relation there. Without a relation in the school, returns the selected relation.
   */
  relationIn(domain: string, role: Role = () => true): Relation | null {
    const current = this.currentRet();
    const inSchool = this.relationArr().filter((one) => sameId(one.domain, domain));
    const last = sameId(current?.domain, domain) ? current : this.lastRelationIn(domain);
    // The selected relation of a station user can be missing from `relationArr`.
    if (last && !inSchool.some(({ domainUserId }) => domainUserId === last.domainUserId)) return last;
    if (last) inSchool.push(last);
    return inSchool.findLast((one) => role(one, this.rightsOf(one))) ?? inSchool.at(-1) ?? current;
  }

  relationAs(role?: Role): Relation | null {
    return this.relationIn(this.currentRet()?.domain ?? '', role);
  }

  changeDomain(domain: string, role?: Role): Promise<true> {
    const relation = this.relationIn(domain, role);
    if (relation !== this.currentRet()) this.switchRelation(relation);
    return Promise.resolve(true);
  }

  /** Like `setCurrentRet`, but a page changes only its own relation. */
  switchRelation(relation: Relation | null): void {
    this.setCurrentRet(relation);
  }

  private lastRelationIn(domain: string): Relation | undefined {
    const member = this.lastMembers.get(`${domain}`);
    return this.relationArr().find(({ domainUserId }) => sameId(domainUserId, member));
  }

  private rightsOf({ domainUserId }: Relation): readonly string[] {
    return this.permissions()?.[domainUserId]?.data ?? [];
  }

  /** Whether the selected relation has a permission. `allDomain` checks all relations. */
  checkPermission(permission: string, allDomain = false): boolean {
    const map = this.permissions() ?? {};
    const member = this.currentRet()?.domainUserId;
    const codes = allDomain
      ? Object.values(map).flatMap((entry) => entry?.data ?? [])
      : (member && map[member]?.data) || [];
    return codes.includes('*:*') || codes.includes(permission);
  }

  /** Whether `userId` is the user's member id in the selected relation. */
  isMine(userId: number | string | undefined): boolean {
    return !!userId && sameId(this.currentRet()?.domainUserId, userId);
  }

  private storeToken(key: 'token' | 'busToken', value: string | null): void {
    this.tokens[key].set(value);
    this.safe?.write(key, value);
  }
}
