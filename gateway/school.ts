import { randomBytes } from 'node:crypto';
import type { Json } from './router.ts';
import {
  PEOPLE,
  ROLES,
  SCHOOLS,
  caretaker,
  classNames,
  places,
  deviceKinds,
  headTeachers,
  pupils,
  type Role,
} from './sample.ts';

/*
 * The sample schools in memory: who and what there is, and who is signed in. Records that a feature alone knows
 * (reports, patrols, …) live in that feature. Ids are stable, so that tests can name them.
 */

export interface School {
  id: string;
  name: string;
  type: string;
  icon: string;
  /** "1" nursery, "2" primary, "3" middle school, … */
  stage: string;
  nature: 'PUB' | 'PRI';
  /** The administrative areas that it lies in, from the province down, joined by ",". */
  location: string;
  address: string;
  phone: string;
}

export interface Area {
  id: string;
  domain: string;
  parentId: string | null;
  name: string;
  /** The names from the top, joined by "/". */
  fullName: string;
  enabled: boolean;
  /** Report kinds that its QR code accepts. */
  codeSupport: string;
  /** Of a place that needs special care. */
  keyAreaType?: string;
}

export interface SchoolClass {
  id: string;
  domain: string;
  grade: string;
  name: string;
  headTeacher: string;
}

/** What a class is called beside the name of its grade. */
export const nameInGrade = ({ name, grade }: Pick<SchoolClass, 'name' | 'grade'>) => name.slice(grade.length);

/** Where a school's staff belong. */
export interface Department {
  id: string;
  domain: string;
  name: string;
}

/** One person in one school; `id` is what the app calls `domainUserId`. */
export interface Member {
  id: string;
  relationId: string;
  domain: string;
  name: string;
  userType: 'STAFF' | 'STUDENT' | 'PATRIARCH';
  role: Role;
  title: string;
  gender: 'MALE' | 'FEMALE';
  phone: string;
  avatar: string;
  /** Of a pupil, and of the class's head teacher. */
  classId: string | null;
  /** Of the staff. */
  departmentId: string | null;
  /** Of a parent: the pupils; of a pupil: the parents. */
  family: string[];
}

export interface Device {
  id: string;
  domain: string;
  name: string;
  model: string;
  type: 'FIRE' | 'SECURITY' | 'MONITOR' | 'OFFICE' | 'TECHNICAL' | 'OTHER';
  system: string | null;
  /** Who looks after it. */
  manager: string;
  mobile: string;
}

export interface DeviceItem {
  id: string;
  domain: string;
  deviceId: string;
  device: Device;
  type: Device['type'];
  code: string;
  area: { id: string; name: string };
  areaId: string;
  state: 'USING' | 'REPAIRING' | 'SCRAPPED' | 'EXPIRED' | 'OVERDUE';
  gainType: 'SELF' | 'TRANSFER' | 'BIDDING' | 'OTHER';
  images: string;
  /** When it was put there, and until when it may be used. */
  configTime: number;
  expiredTime: number | null;
}

/** A time for which a member is excused: attendance counts it as leave. */
export interface Absence {
  /** The request that was granted. */
  id: string;
  memberId: string;
  start: number;
  end: number;
  createTime: number;
}

/** Someone who can sign in, with a member in each school that they belong to. */
export interface Account {
  id: string;
  phone: string;
  password: string;
  /** False until a first password is set. */
  active: boolean;
  /** A school police officer or the like, who may act in any school. */
  station: boolean;
  profile: Record<string, string | null>;
  members: Member[];
}

/** A message to one member; `recordId` -1 speaks of no record. */
export interface Notification {
  id: string;
  to: string;
  domain: string;
  type: 'BUSINESS' | 'TEXT' | 'VIDEO';
  title: string;
  message: string;
  appBundleId: string;
  recordId: string | number;
  createTime: number;
}

export interface Session {
  account: Account;
  busToken: string;
}

const EMPTY_PROFILE = { realName: '', nickName: '', avatar: '', gender: null, birthday: null, address: '' };

export class World {
  readonly schools: School[];
  readonly areas: Area[] = [];
  readonly classes: SchoolClass[] = [];
  readonly departments: Department[] = [];
  private readonly byId = new Map<string, Member>();
  private readonly everybody: Member[] = [];
  readonly members: readonly Member[] = this.everybody;
  readonly devices: Device[] = [];
  readonly items: DeviceItem[] = [];
  readonly accounts: Account[] = [];
  /** By platform token. */
  readonly sessions = new Map<string, Session>();
  /** The last SMS code of each phone that isn't used yet. */
  readonly codes = new Map<string, string>();
  /** How a patrol's findings become reports: "danger", "repair". */
  readonly reports = new Map<string, (body: Json, by: Member) => void>();
  /** Granted leave, of pupils and staff. */
  readonly absences: Absence[] = [];
  /** The platform's message centre shows them. */
  readonly notifications: Notification[] = [];
  readonly log: (line: string) => void;
  /** The gateway's own address, for pictures and files. */
  readonly url: string;
  /** Where the outside pages are: help, agreement, web apps. */
  readonly pagesUrl: string;

  constructor({ log, url, pagesUrl }: { log: (line: string) => void; url: string; pagesUrl: string }) {
    this.log = log;
    this.url = url;
    this.pagesUrl = pagesUrl;
    this.schools = SCHOOLS.map((school) => ({ ...school, icon: this.icon('school', '2b6cb0') }));
    for (const school of this.schools) this.furnish(school);
    for (const person of [...PEOPLE, ...headTeachers()]) this.enrol(person);
  }

  school(id: string): School {
    return find(this.schools, id);
  }
  area(id: string): Area | undefined {
    return this.areas.find((area) => area.id === id);
  }
  member(id: string): Member | undefined {
    return this.byId.get(id);
  }
  private admit(member: Member) {
    this.everybody.push(member);
    this.byId.set(member.id, member);
  }
  account(phone: string): Account | undefined {
    return this.accounts.find((account) => account.phone === phone);
  }
  /** A new account belongs to no school yet, and has no password. */
  register(phone: string): Account {
    const id = `profile-${phone}`;
    const profile = { ...EMPTY_PROFILE, id, name: phone, phone };
    const account = { id, phone, password: '', active: false, station: false, profile, members: [] };
    this.accounts.push(account);
    return account;
  }

  /** Signs in; whoever was signed in with this account is out from now on. */
  signIn(account: Account): { token: string; jwtToken: string } {
    for (const [token, session] of this.sessions) if (session.account === account) this.sessions.delete(token);
    const [token, busToken] = [randomBytes(16).toString('hex'), randomBytes(24).toString('base64url')];
    this.sessions.set(token, { account, busToken });
    return { token, jwtToken: busToken };
  }

  /** Tells people about a record of a feature, or sends them a notice. */
  notify(to: readonly Member[], notice: Partial<Notification> & Pick<Notification, 'message'>) {
    const createTime = notice.createTime ?? Date.now();
    for (const { id, domain } of to) {
      const number = this.notifications.length + 1;
      this.notifications.push({
        id: `notification-${number}`,
        to: id,
        domain,
        type: 'BUSINESS',
        title: '',
        appBundleId: '',
        recordId: -1,
        ...notice,
        createTime,
      });
    }
  }

  /** An ionicon in white on a coloured tile. */
  icon(name: string, colour: string): string {
    return `${this.url}/storage/icon/${colour}/${name}.svg`;
  }
  /** A picture that stands for a photo of what the caption says. */
  photo(caption: string): string {
    return `${this.url}/storage/photo/${encodeURIComponent(caption)}.jpg`;
  }

  /** A plan of a floor with the ways out of it. */
  plan(title: string): string {
    return `${this.url}/storage/plan/${encodeURIComponent(title)}.jpg`;
  }

  portrait(name: string): string {
    return `${this.url}/storage/portrait/${encodeURIComponent(name)}.jpg`;
  }
  /** A picture that stands for a card or a licence of that person. */
  document(title: string, name: string): string {
    return `${this.url}/storage/document/${encodeURIComponent(title)}/${encodeURIComponent(name)}.jpg`;
  }

  holds(member: Member, permission: string): boolean {
    const held = ROLES[member.role].permissions;
    return held.includes('*:*') || held.includes(permission);
  }

  /** The id of a school's department, which is founded with its first member. */
  private department(domain: string, name?: string): string | null {
    if (!name) return null;
    const own = this.departments.filter((each) => each.domain === domain);
    const id = own.find((each) => each.name === name)?.id ?? `${domain}-department-${own.length + 1}`;
    if (!own.some((each) => each.id === id)) this.departments.push({ id, domain, name });
    return id;
  }

  /** Areas, classes with their pupils, and devices of a school. */
  private furnish(school: School) {
    const domain = school.id;
    const add = (parent: Area | null, [name, children, more]: ReturnType<typeof places>[number]) => {
      const number = this.areas.filter((each) => each.domain === domain).length + 1;
      const area: Area = {
        id: `${domain}-area-${number}`,
        domain,
        parentId: parent?.id ?? null,
        name,
        fullName: parent ? `${parent.fullName}/${name}` : name,
        enabled: true,
        codeSupport: 'DANGER,EQUIPMENT,PATROL,DISPUTE,BULLY',
        ...more,
      };
      this.areas.push(area);
      for (const child of children) add(area, child);
    };
    for (const place of places(school)) add(null, place);

    classNames(school).forEach(({ grade, name }, index) => {
      const classId = `${domain}-class-${index + 1}`;
      this.classes.push({ id: classId, domain, grade, name, headTeacher: '' });
      pupils(school, index).forEach(({ name, gender, parent, father }, seat) => {
        const id = `${classId}-pupil-${seat + 1}`;
        const guardian = `${id}-parent`;
        const common = { domain, avatar: '', departmentId: null };
        this.admit({
          ...common,
          id,
          relationId: `${id}-relation`,
          name,
          gender,
          phone: '',
          classId,
          family: [guardian],
          userType: 'STUDENT',
          role: 'pupil',
          title: '学生',
          avatar: this.portrait(name),
        });
        this.admit({
          ...common,
          id: guardian,
          relationId: `${guardian}-relation`,
          name: parent,
          classId: null,
          family: [id],
          userType: 'PATRIARCH',
          role: 'parent',
          title: '家长',
          gender: father ? 'MALE' : 'FEMALE',
          phone: `139${String(10_000_000 + this.members.length * 7919).slice(-8)}`,
        });
      });
    });

    const areas = this.areas.filter((area) => area.domain === domain);
    const [manager, mobile] = caretaker(school);
    const inDays = (days: number) => Date.now() + days * 24 * 3_600_000;
    deviceKinds(school).forEach(({ areas: wanted, each = 1, code, years, states = {}, ...kind }, index) => {
      const device: Device = { id: `${domain}-device-${index + 1}`, domain, system: null, manager, mobile, ...kind };
      this.devices.push(device);
      areas
        .filter(({ name }) => wanted.test(name))
        .flatMap((area) => Array.from({ length: each }, () => area))
        .forEach((area, unit) => {
          const state = states[unit + 1] ?? 'USING';
          const daysLeft = { EXPIRED: -20, OVERDUE: 20 }[state as string] ?? 200 + unit * 10;
          this.items.push({
            id: `${device.id}-${unit + 1}`,
            domain,
            deviceId: device.id,
            device,
            type: device.type,
            code: `${code}-${String(unit + 1).padStart(3, '0')}`,
            area: { id: area.id, name: area.name },
            areaId: area.id,
            state,
            images: [device.name, area.name].map((text) => this.photo(text)).join(','),
            gainType: kind.type === 'TECHNICAL' ? 'BIDDING' : 'SELF',
            configTime: inDays(daysLeft - (years ?? 3) * 365),
            expiredTime: years ? inDays(daysLeft) : null,
          });
        });
    });
  }

  /** Makes a person a member of their schools, and gives an account to whoever has a phone to sign in with. */
  private enrol({
    key,
    name,
    gender,
    phone,
    in: places,
    password,
    active = true,
    station = false,
  }: (typeof PEOPLE)[number]) {
    const members = places.map(({ school, role, title, classIndex, children = [] }): Member => {
      const id = `${school}-${key}`;
      const classId = classIndex === undefined ? null : `${school}-class-${classIndex + 1}`;
      const family = children.map((place) => {
        const [index, seat] = place.split('/');
        return `${school}-class-${Number(index) + 1}-pupil-${seat}`;
      });
      for (const child of family) this.member(child)!.family.push(id);
      if (classId) find(this.classes, classId).headTeacher = id;
      return {
        id,
        relationId: `${id}-relation`,
        domain: school,
        name,
        userType: role === 'parent' ? 'PATRIARCH' : 'STAFF',
        role,
        title: title ?? ROLES[role].label,
        gender,
        phone,
        avatar: this.portrait(name),
        classId,
        departmentId: this.department(school, ROLES[role].department),
        family,
      };
    });
    for (const member of members) this.admit(member);
    if (!password) return;
    this.accounts.push({
      id: `profile-${key}`,
      phone,
      password: active ? password : '',
      active,
      station,
      profile: {
        ...EMPTY_PROFILE,
        id: `profile-${key}`,
        name,
        realName: name,
        avatar: this.portrait(name),
        gender,
        address: '云溪市临江区',
        phone,
      },
      members,
    });
  }
}

function find<T extends { id: string }>(list: readonly T[], id: string): T {
  const found = list.find((each) => each.id === id);
  if (!found) throw new Error(`no sample record ${id}`);
  return found;
}
