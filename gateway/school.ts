import { randomBytes } from 'node:crypto';
import { drawIcon } from './drawings.ts';
import type { Json } from './router.ts';
import {
  PEOPLE,
  ROLES,
  SCHOOLS,
  caretaker,
  classNames,
  areaTree,
  deviceKinds,
  headTeachers,
  pupils,
  type Role,
} from './sample.ts';

/*
 * The data that several features share: schools, areas, people, devices, sessions and notifications. Data of a single
 * feature, such as reports or patrols, is in the file of the feature. The sample data has the same ids after every
 * start, so tests can use these ids. `domain` is the id of a school.
 */

export interface School {
  id: string;
  name: string;
  type: string;
  icon: string;
  /** "1" nursery, "2" primary, "3" middle school, … */
  stage: string;
  nature: 'PUB' | 'PRI';
  /** The province, city, district and street, joined by ",". */
  location: string;
  address: string;
  phone: string;
}

export interface Area {
  id: string;
  domain: string;
  parentId: string | null;
  name: string;
  /** The names of all enclosing areas and of the area itself, joined by "/". */
  fullName: string;
  enabled: boolean;
  /** The features that a scan of the area's QR code offers, joined by ",". */
  codeSupport: string;
  /** The main danger in an important area, such as "FIRE". */
  keyAreaType?: string;
}

export interface SchoolClass {
  id: string;
  domain: string;
  grade: string;
  name: string;
  headTeacherId: string;
}

/** Returns the name of a class without its grade, such as "1班" for "一年级1班". */
export const nameInGrade = ({ name, grade }: Pick<SchoolClass, 'name' | 'grade'>) => name.slice(grade.length);

export interface Department {
  id: string;
  domain: string;
  name: string;
}

/** A person in one school. The app calls the id of a member `domainUserId`. */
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
  /** The class of a pupil or of a head teacher. */
  classId: string | null;
  /** Only staff have a department. */
  departmentId: string | null;
  /** The ids of a parent's children, or of a pupil's parents. */
  family: string[];
}

/** A kind of device in a school. */
export interface Device {
  id: string;
  domain: string;
  name: string;
  model: string;
  type: 'FIRE' | 'SECURITY' | 'MONITOR' | 'OFFICE' | 'TECHNICAL' | 'OTHER';
  system: string | null;
  /** The name of the person who maintains the devices. */
  manager: string;
  mobile: string;
}

/** A single device. */
export interface DeviceUnit {
  id: string;
  domain: string;
  deviceId: string;
  device: Device;
  type: Device['type'];
  code: string;
  area: { id: string; name: string };
  areaId: string;
  /** "OVERDUE" means that the service life ends soon. */
  state: 'USING' | 'REPAIRING' | 'SCRAPPED' | 'EXPIRED' | 'OVERDUE';
  gainType: 'SELF' | 'TRANSFER' | 'BIDDING' | 'OTHER';
  images: string;
  /** The time of the installation. */
  configTime: number;
  expiredTime: number | null;
}

/** Granted leave of a member. */
export interface Absence {
  id: string;
  memberId: string;
  start: number;
  end: number;
  createTime: number;
}

/** A user who can sign in. `members` has one entry for each relation or, for station users, each school. */
export interface Account {
  id: string;
  phone: string;
  password: string;
  /** Whether the user has set a password. */
  active: boolean;
  station: boolean;
  profile: Record<string, string | null>;
  members: Member[];
}

/** A message to one member. `recordId` is -1 if the message isn't about a record. */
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
  readonly units: DeviceUnit[] = [];
  readonly accounts: Account[] = [];
  /** The sessions by platform token. */
  readonly sessions = new Map<string, Session>();
  /** The latest SMS code of each phone number, until it is used. */
  readonly codes = new Map<string, string>();
  /** Functions that create reports, by the kind of report. Patrols use "danger" and "repair". */
  readonly reportCreators = new Map<string, (body: Json, by: Member) => void>();
  /** The granted leave of pupils and staff, which attendance takes into account. */
  readonly absences: Absence[] = [];
  readonly notifications: Notification[] = [];
  readonly log: (line: string) => void;
  /** The address of the gateway, for links to pictures and files. */
  readonly url: string;
  /** The address of the pages outside the app: help, agreement, web apps. */
  readonly pagesUrl: string;

  constructor({ log, url, pagesUrl }: { log: (line: string) => void; url: string; pagesUrl: string }) {
    this.log = log;
    this.url = url;
    this.pagesUrl = pagesUrl;
    this.schools = SCHOOLS.map((school) => ({ ...school, icon: this.icon('school', '2b6cb0') }));
    for (const school of this.schools) this.createSchoolData(school);
    for (const person of [...PEOPLE, ...headTeachers()]) this.addPerson(person);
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
  private addMember(member: Member) {
    this.everybody.push(member);
    this.byId.set(member.id, member);
  }
  account(phone: string): Account | undefined {
    return this.accounts.find((account) => account.phone === phone);
  }
  register(phone: string): Account {
    const id = `profile-${phone}`;
    const profile = { ...EMPTY_PROFILE, id, name: phone, phone };
    const account = { id, phone, password: '', active: false, station: false, profile, members: [] };
    this.accounts.push(account);
    return account;
  }

  /** Signs a user in, and ends the previous session. */
  signIn(account: Account): { token: string; jwtToken: string } {
    for (const [token, session] of this.sessions) if (session.account === account) this.sessions.delete(token);
    const token = randomBytes(16).toString('hex');
    const busToken = randomBytes(24).toString('base64url');
    this.sessions.set(token, { account, busToken });
    return { token, jwtToken: busToken };
  }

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

  /** Returns the address of a white ionicon on a coloured tile. Throws an error if there is no such ionicon. */
  icon(name: string, colour: string): string {
    if (!drawIcon(name, colour)) throw new Error(`There is no ionicon "${name}".`);
    return `${this.url}/storage/icon/${colour}/${name}.svg`;
  }
  /** Returns the address of a picture with a caption, in place of a photo. */
  photo(caption: string): string {
    return `${this.url}/storage/photo/${encodeURIComponent(caption)}.jpg`;
  }

  /** Returns the address of a floor plan with escape routes. */
  plan(title: string): string {
    return `${this.url}/storage/plan/${encodeURIComponent(title)}.jpg`;
  }

  portrait(name: string): string {
    return `${this.url}/storage/portrait/${encodeURIComponent(name)}.jpg`;
  }
  /** Returns the address of a picture of a person's card or licence. */
  document(title: string, name: string): string {
    return `${this.url}/storage/document/${encodeURIComponent(title)}/${encodeURIComponent(name)}.jpg`;
  }

  hasPermission(member: Member, permission: string): boolean {
    const held = ROLES[member.role].permissions;
    return held.includes('*:*') || held.includes(permission);
  }

  /** Returns the id of a department. Creates the department if it is missing. */
  private department(domain: string, name?: string): string | null {
    if (!name) return null;
    const own = this.departments.filter((each) => each.domain === domain);
    const id = own.find((each) => each.name === name)?.id ?? `${domain}-department-${own.length + 1}`;
    if (!own.some((each) => each.id === id)) this.departments.push({ id, domain, name });
    return id;
  }

  /** Creates the areas, classes, pupils, parents and devices of a school. */
  private createSchoolData(school: School) {
    const domain = school.id;
    const add = (parent: Area | null, [name, children, more]: ReturnType<typeof areaTree>[number]) => {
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
    for (const place of areaTree(school)) add(null, place);

    classNames(school).forEach(({ grade, name }, index) => {
      const classId = `${domain}-class-${index + 1}`;
      this.classes.push({ id: classId, domain, grade, name, headTeacherId: '' });
      pupils(school, index).forEach(({ name, gender, parent, isFather }, seat) => {
        const id = `${classId}-pupil-${seat + 1}`;
        const guardian = `${id}-parent`;
        const common = { domain, avatar: '', departmentId: null };
        this.addMember({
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
        this.addMember({
          ...common,
          id: guardian,
          relationId: `${guardian}-relation`,
          name: parent,
          classId: null,
          family: [id],
          userType: 'PATRIARCH',
          role: 'parent',
          title: '家长',
          gender: isFather ? 'MALE' : 'FEMALE',
          phone: `139${String(10_000_000 + this.members.length * 7919).slice(-8)}`,
        });
      });
    });

    const areas = this.areas.filter((area) => area.domain === domain);
    const [manager, mobile] = caretaker(school);
    const inDays = (days: number) => Date.now() + days * 24 * 3_600_000;
    deviceKinds(school).forEach(({ areas: areaNames, perArea = 1, code, years, states = {}, ...kind }, index) => {
      const device: Device = { id: `${domain}-device-${index + 1}`, domain, system: null, manager, mobile, ...kind };
      this.devices.push(device);
      areas
        .filter(({ name }) => areaNames.test(name))
        .flatMap((area) => Array.from({ length: perArea }, () => area))
        .forEach((area, unit) => {
          const state = states[unit + 1] ?? 'USING';
          const daysLeft = { EXPIRED: -20, OVERDUE: 20 }[state as string] ?? 200 + unit * 10;
          this.units.push({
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

  /** Creates a member for each school of a person, and an account if the person has a password. */
  private addPerson({
    key,
    name,
    gender,
    phone,
    memberships,
    password,
    active = true,
    station = false,
  }: (typeof PEOPLE)[number]) {
    const members = memberships.map(({ school, role, title, classIndex, children = [] }): Member => {
      const id = `${school}-${key}`;
      const classId = classIndex === undefined ? null : `${school}-class-${classIndex + 1}`;
      const family = children.map((place) => {
        const [index, seat] = place.split('/');
        return `${school}-class-${Number(index) + 1}-pupil-${seat}`;
      });
      for (const child of family) this.member(child)!.family.push(id);
      if (classId) find(this.classes, classId).headTeacherId = id;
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
    for (const member of members) this.addMember(member);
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
