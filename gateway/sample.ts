/*
 * Defines the sample schools with their roles, people, areas, classes, pupils and kinds of
 * devices. Fixed tables hold what other samples refer to by name or id; the functions derive the
 * rest from a school's `id`, `type` and name. Nothing is random, so repeated calls give equal
 * results and a pupil can be addressed by class index and seat. The tables depend on each other:
 * `PEOPLE` points to classes by their position in `classNames`, `pupils` reads the children from
 * `PEOPLE`, and `deviceKinds` selects areas by the names in `areaTree`.
 */
import type { Area, Device, DeviceUnit, Member, School } from './school.ts';

/*
 * The sample schools. The first two have several users, the others only the school police officer. `PEOPLE` lists the
 * users and some of the staff. All other people and the devices are generated.
 */

type SchoolType = '幼儿园' | '小学' | '初中';
/**
 * Keyed by `SchoolType`, so a new type doesn't compile until it has a stage here.
 */
const STAGES: Record<SchoolType, string> = { 幼儿园: '1', 小学: '2', 初中: '3' };

/**
 * The house number and the phone number are computed from the length of the name. A name of 7
 * characters gives number 49 and a phone number ending in 1000 + 7 * 137 = 1959. Schools with
 * names of equal length share these digits, so don't use them to identify a school.
 */
const school = (
  id: string,
  name: string,
  type: SchoolType,
  street: string,
  nature: School['nature'] = 'PUB',
): School => ({
  id,
  name,
  type,
  icon: '',
  stage: STAGES[type],
  nature,
  location: `云江省,云溪市,临江区,${street}`,
  address: `云溪市临江区${street}育才路${name.length * 7}号`,
  phone: `0579-8220${1000 + name.length * 137}`,
});

/**
 * The type decides the stage, the areas and the classes. The ids "primary", "middle" and "nursery"
 * also appear in `PEOPLE`, in `isLarge` and in the other samples, so they must be renamed
 * everywhere together.
 */
export const SCHOOLS: readonly School[] = [
  school('primary', '临江区实验小学', '小学', '望江街道'),
  school('middle', '云溪市第三中学', '初中', '柳桥街道'),
  school('nursery', '江畔幼儿园', '幼儿园', '望江街道', 'PRI'),
  school('school-4', '望江中心小学', '小学', '望江街道'),
  school('school-5', '柳桥小学', '小学', '柳桥街道'),
  school('school-6', '古渡小学', '小学', '古渡镇'),
  school('school-7', '古渡镇中学', '初中', '古渡镇'),
  school('school-8', '临江区第二中学', '初中', '望江街道'),
  school('school-9', '育英外国语学校', '初中', '柳桥街道', 'PRI'),
  school('school-10', '春晖幼儿园', '幼儿园', '柳桥街道'),
  school('school-11', '小太阳幼儿园', '幼儿园', '古渡镇', 'PRI'),
  school('school-12', '青石小学', '小学', '青石乡'),
];

export type Role = 'principal' | 'dispatcher' | 'teacher' | 'repairer' | 'guard' | 'parent' | 'police' | 'pupil';
/**
 * Entries have the form "module:action". The `*` in "*:*" or "personAtt:*" is stored as plain
 * text; nothing here expands it.
 */
type Permissions = readonly string[];
/**
 * Yields eight entries: create and cancel for each of the three modules, then the two for
 * bullying.
 */
const reporting: Permissions = [
  ...['danger', 'equipment.record', 'dispute'].flatMap((module) => [`${module}:create`, `${module}:cancel`]),
  'bullying:create',
  'bullying:reback',
];
/**
 * Shared, like `reporting`, by the dispatcher, the teacher and the repairer. A change affects
 * these three roles, while the guard, the parent and the police officer have lists of their own.
 */
const reading: Permissions = [
  'bullying:read',
  'school:read',
  'person.student:read',
  'person.staff:read',
  'smeeting:read',
  'sworking:read',
  'straning:read',
  'sdrill:read',
  'sdocument:read',
  'contingen:read',
  'education:read',
  'education.stage:read',
  'education.category:read',
  'classroom:read',
  'econtact.groups:read',
  'personAtt:*',
];

/**
 * The roles fit the steps of the sample reports: the dispatcher dispatches, the repairer
 * processes, and the principal, who has "*:*", accepts. Taking "dispute:process" from the
 * repairer, for example, would leave the default handler of sample disputes without the right for
 * that step. The nested `flatMap` of the dispatcher gives 16 entries, four actions for each of
 * four modules. Roles without a `department` are not staff of the school.
 */
export const ROLES: Record<Role, { label: string; department?: string; permissions: Permissions }> = {
  principal: { label: '校长', department: '校长室', permissions: ['*:*'] },
  dispatcher: {
    label: '安全主任',
    department: '安全办公室',
    permissions: [
      ...reporting,
      ...reading,
      'danger:dispatch',
      'equipment.record:dispatch',
      'dispute:dispatch',
      'danger:quick',
      'equipment.record:quick',
      'danger:acceptance',
      'equipment.record:acceptance',
      'patrol:create',
      'patrol:update',
      'patrol:process',
      'portalCou:statistics',
      'bureau:process',
      'bullying:dispatch',
      'bullying:export',
      ...['smeeting', 'sworking', 'straning', 'sdrill'].flatMap((module) =>
        ['create', 'update', 'delete', 'export'].map((action) => `${module}:${action}`),
      ),
      'sreport.report:read',
      'sreport.report:create',
      'contingen.picture:read',
      'contingen.person:read',
      'contingen.equipment:read',
      'broadcast:app',
      'workstate:*',
      'waterSecurityReport:read',
      'waterSecurityReport:report',
      'monitoring:read',
      'person.patriarch:read',
      'person.temporary:read',
      'person.community:read',
      'staffAtt:*',
      'studentAtt:*',
    ],
  },
  teacher: {
    label: '教师',
    department: '教务处',
    permissions: [
      ...reporting,
      ...reading,
      'patrol:process',
      'studentAtt:*',
      'leaveApro:read',
      'leaveApro:audit',
      'leaveApro:cancel',
      'accessStaf:read',
      'accessStaf:create',
      'accessStaf:update',
      'accessStaf:delete',
    ],
  },
  repairer: {
    label: '后勤维修',
    department: '总务处',
    permissions: [
      ...reporting,
      ...reading,
      'danger:process',
      'equipment.record:process',
      'dispute:process',
      'patrol:process',
    ],
  },
  guard: {
    label: '保安',
    department: '保卫科',
    permissions: [
      'danger:create',
      'danger:process',
      'patrol:process',
      'equipment.record:create',
      'dispute:create',
      'dispute:cancel',
      'accessStaf:read',
      'monitoring:read',
      'econtact.groups:read',
      'personAtt:*',
    ],
  },
  parent: {
    label: '家长',
    permissions: [
      'bullying:create',
      'bullying:reback',
      'bullying:read',
      'childAtt:*',
      'leave:*',
      'accessPar:read',
      'accessPar:create',
      'accessPar:update',
      'education:read',
      'education.stage:read',
      'education.category:read',
      'classroom:read',
    ],
  },
  police: {
    label: '校园民警',
    permissions: [
      'danger:create',
      'dispute:create',
      'dispute:process',
      'bullying:read',
      'bullying:dealwith',
      'school:read',
      'monitoring:read',
      'econtact.groups:read',
      'person.staff:read',
      'portalCou:statistics',
    ],
  },
  pupil: { label: '学生', permissions: [] },
};

/**
 * A person has one member id for each membership, made of the school and the key: the user
 * "parent" is both "primary-parent" and "middle-parent". Several people may share a key, as the
 * three principals do, but only in different schools.
 */
interface Person {
  /** The end of the person's member ids, such as "teacher" in "primary-teacher". */
  key: string;
  name: string;
  gender: Member['gender'];
  phone: string;
  /** People without a password have no account. */
  password?: string;
  /** False if the user must still set the password. */
  active?: boolean;
  /**
   * Set only for the police officer, who belongs to all schools.
   */
  station?: boolean;
  memberships: {
    school: string;
    role: Role;
    /**
     * A more exact job than the label of the role, such as "校医" for a nurse with the role
     * "teacher".
     */
    title?: string;
    /** The class of a head teacher. */
    classIndex?: number;
    /** The children of a parent, as class index and seat: "0/1" is the first pupil of the first class. */
    children?: string[];
  }[];
}

/**
 * Shared by all people that `user` creates.
 */
const PASSWORD = 'anquan123';
/**
 * Creates a person without a password, who can be named in records but has no account.
 */
const staff = (
  key: string,
  name: string,
  gender: Member['gender'],
  phone: string,
  ...memberships: Person['memberships']
): Person => ({
  key,
  name,
  gender,
  phone,
  memberships,
});
/**
 * Takes the same arguments as `staff` and adds the password, so the two calls can be swapped to
 * give a person an account or take it away.
 */
const user = (...person: Parameters<typeof staff>): Person => ({ ...staff(...person), password: PASSWORD });

/**
 * The order matters where a search takes the first match: `caretaker` returns the first repairer
 * of a school, so the electrician must stay behind the main one. `classIndex` counts from 0
 * through the result of `classNames`; at the primary school, 2 is "三年级1班".
 */
export const PEOPLE: readonly Person[] = [
  user('principal', '周明远', 'MALE', '13800000001', { school: 'primary', role: 'principal' }),
  user('teacher', '林晓燕', 'FEMALE', '13800000002', {
    school: 'primary',
    role: 'teacher',
    title: '班主任',
    classIndex: 0,
  }),
  user('dispatcher', '陈志刚', 'MALE', '13800000003', { school: 'primary', role: 'dispatcher' }),
  user('repairer', '吴建平', 'MALE', '13800000004', { school: 'primary', role: 'repairer' }),
  user('guard', '赵铁山', 'MALE', '13800000005', { school: 'primary', role: 'guard' }),
  user(
    'parent',
    '沈雅琴',
    'FEMALE',
    '13800000006',
    { school: 'primary', role: 'parent', children: ['0/1'] },
    { school: 'middle', role: 'parent', children: ['1/2'] },
  ),
  user('mother', '方静怡', 'FEMALE', '13800000010', { school: 'primary', role: 'parent', children: ['0/4', '2/7'] }),
  {
    ...user(
      'police',
      '郑国栋',
      'MALE',
      '13800000007',
      ...SCHOOLS.map(({ id }) => ({ school: id, role: 'police' as const })),
    ),
    station: true,
  },
  user(
    'supervisor',
    '葛振华',
    'MALE',
    '13800000009',
    { school: 'primary', role: 'dispatcher', title: '安全督导' },
    { school: 'middle', role: 'dispatcher', title: '安全督导' },
  ),
  { ...user('newcomer', '何小雨', 'FEMALE', '13800000008', { school: 'primary', role: 'teacher' }), active: false },
  staff('vice', '孙丽华', 'FEMALE', '13800000011', { school: 'primary', role: 'principal', title: '副校长' }),
  staff('teacher2', '黄文博', 'MALE', '13800000012', {
    school: 'primary',
    role: 'teacher',
    title: '班主任',
    classIndex: 1,
  }),
  staff('teacher3', '徐佳怡', 'FEMALE', '13800000013', {
    school: 'primary',
    role: 'teacher',
    title: '班主任',
    classIndex: 2,
  }),
  staff('teacher4', '高峰', 'MALE', '13800000014', { school: 'primary', role: 'teacher', title: '体育教师' }),
  staff('nurse', '罗春梅', 'FEMALE', '13800000015', { school: 'primary', role: 'teacher', title: '校医' }),
  staff('electrician', '马德顺', 'MALE', '13800000016', { school: 'primary', role: 'repairer', title: '电工' }),
  staff('guard2', '田大勇', 'MALE', '13800000017', { school: 'primary', role: 'guard' }),
  staff('principal', '范学诚', 'MALE', '13800000021', { school: 'middle', role: 'principal' }),
  staff('dispatcher', '梁卫东', 'MALE', '13800000022', { school: 'middle', role: 'dispatcher' }),
  staff('teacher', '宋婉清', 'FEMALE', '13800000023', {
    school: 'middle',
    role: 'teacher',
    title: '班主任',
    classIndex: 1,
  }),
  staff('repairer', '卢海涛', 'MALE', '13800000025', { school: 'middle', role: 'repairer' }),
  staff('guard', '石磊', 'MALE', '13800000024', { school: 'middle', role: 'guard' }),
  staff('principal', '温静', 'FEMALE', '13800000031', { school: 'nursery', role: 'principal', title: '园长' }),
];

/**
 * A tree: each area holds its children, and `more` overrides single fields of the area.
 */
type AreaSample = [name: string, children: AreaSample[], more?: Partial<Area>];
/**
 * The floors are numbered from 1 for `rooms` but named with Chinese numerals. The string has five
 * of them, so `count` must not exceed 5.
 */
const floors = (count: number, rooms: (floor: number) => string[]): AreaSample[] =>
  Array.from({ length: count }, (_, index) => [
    `${'一二三四五'[index]}楼`,
    rooms(index + 1).map((name): AreaSample => [name, []]),
  ]);
/**
 * Floor 2 gives "201教室", "202教室" and "203教室".
 */
const classrooms = (floor: number) => [1, 2, 3].map((room) => `${floor}0${room}教室`);

/**
 * The names are used as keys elsewhere: the patterns in `deviceKinds` and the places in the sample
 * reports must match them, so a renamed area can lose its devices or break a report.
 */
export function areaTree({ type }: School): AreaSample[] {
  const common: AreaSample[] = [
    [
      '校门',
      [
        ['南大门', []],
        ['北侧门', [], { enabled: false }],
        ['门卫室', []],
      ],
    ],
    [
      '食堂',
      [
        ['一楼餐厅', []],
        ['后厨', [], { codeSupport: 'DANGER,PATROL' }],
      ],
      { keyAreaType: 'FOOD' },
    ],
    [
      '操场',
      [
        ['田径场', []],
        ['篮球场', []],
        ['器材室', []],
      ],
    ],
  ];
  // A nursery has a single main building and no "综合楼", which is why `deviceKinds` gives it no
  // lift.
  if (type === '幼儿园') {
    return [['主楼', floors(2, (floor) => [`${floor}楼活动室`, `${floor}楼午睡室`])], ...common];
  }
  // A primary school gets three floors of classrooms, a middle school four, so "教学楼/四楼" exists
  // only in the latter.
  return [
    ['教学楼', floors(type === '小学' ? 3 : 4, classrooms)],
    ['综合楼', floors(2, (floor) => (floor === 1 ? ['图书馆', '医务室'] : ['科学实验室', '计算机教室']))],
    ...common,
    ['配电房', [], { codeSupport: 'EQUIPMENT,PATROL', keyAreaType: 'FIRE' }],
  ];
}

const GRADES: Record<string, string[]> = {
  幼儿园: ['大班'],
  小学: ['一年级', '三年级', '五年级'],
  初中: ['七年级', '八年级', '九年级'],
};
/** Whether a school has 2,016 pupils, to test long lists. */
const isLarge = ({ id }: School) => id === 'middle';
/**
 * The position in this list is the class index used everywhere else, so the order must stay
 * stable. A normal school has 2 classes per grade. The large one has 14, which makes 3 * 14 = 42
 * classes, and with 48 pupils each 2,016 pupils.
 */
export const classNames = (school: School): { grade: string; name: string }[] =>
  (GRADES[school.type] ?? []).flatMap((grade) =>
    Array.from({ length: isLarge(school) ? 14 : 2 }, (_, index) => ({ grade, name: `${grade}${index + 1}班` })),
  );

/**
 * 16 surnames of one character each, picked by index. "顾" must not be added, as it is reserved for
 * the children of the parents in `PEOPLE`.
 */
const SURNAMES = '沈王李张刘杨蒋朱许曹袁邓彭曾谢唐';
const BOYS = ['子轩', '浩然', '宇航', '俊杰', '一鸣', '天佑'];
const GIRLS = ['雨桐', '诗涵', '欣怡', '梓萱', '思琪', '语嫣'];
/**
 * This list and `MOTHERS` must keep at least seven names, because the code below picks from them
 * with a fixed `% 7`.
 */
const FATHERS = ['建国', '志强', '海涛', '永康', '国平', '立新', '晓东'];
const MOTHERS = ['丽娟', '海燕', '秀芳', '红梅', '晓琴', '玉兰', '春华'];

/** Returns a given name of two characters. Large classes need more names than `BOYS` and `GIRLS` hold. */
function combineName(girl: boolean, number: number): string {
  // Eight first and seven second characters, matching the `% 8` and `% 7` below.
  const [first, second] = girl ? ['雅佳若晨静慧悦婉', '琳雯妍颖彤晴薇'] : ['嘉俊文泽昊铭志逸', '豪博睿峰阳霖翔'];
  // For a girl with the number 12, the indexes are 12 % 8 = 4 and 6 % 7 = 6, which gives "静薇".
  // Halving the number keeps the two indexes from moving in step, so a pair comes back only after
  // 56 numbers, more than a class of 48 needs.
  return `${first![number % 8]}${second![Math.floor(number / 2) % 7]}`;
}

/** Returns the head teachers of the middle school, without the one in `PEOPLE`. */
export const headTeachers = (): Person[] =>
  Array.from({ length: 42 }, (_, classIndex) => {
    // Every third class, starting with the first, has a male head teacher. The gender decides
    // which list the given name comes from.
    const woman = classIndex % 3 > 0;
    const name = SURNAMES[(classIndex * 5 + 3) % SURNAMES.length] + (woman ? MOTHERS : FATHERS)[classIndex % 7]!;
    // Padding keeps the number at 11 digits. The prefix differs from the one in `PEOPLE`, so no
    // two people share a phone number.
    const phone = `138000010${String(classIndex).padStart(2, '0')}`;
    const membership = { school: 'middle', role: 'teacher' as const, title: '班主任', classIndex };
    // The key counts from 1, the class index from 0. The entry with class index 1 is removed only
    // after all have been built, so the others keep their keys: "head-1" is followed by "head-3",
    // and 41 teachers remain.
    return staff(`head-${classIndex + 1}`, name, woman ? 'FEMALE' : 'MALE', phone, membership);
  }).toSpliced(1, 1);

/** Returns the pupils of a class, the same ones on every call. */
export function pupils(
  school: School,
  classIndex: number,
): { name: string; gender: Member['gender']; parent: string; isFather: boolean }[] {
  // Taken out first because the parameter `school` is hidden by the membership's `school`, a mere
  // id, in the search below.
  const { id, name } = school;
  // siblings need the same surname, so all children of the parents in `PEOPLE` get the surname 顾
  const knownChildren = PEOPLE.flatMap(({ memberships }) =>
    memberships.flatMap(({ school, children = [] }) => (school === id ? children : [])),
  );
  // `seat` counts from 0, but the children in `PEOPLE` count from 1, hence the `seat + 1` below:
  // "0/4" is the pupil at seat 3. Even seats are girls, odd seats boys.
  return Array.from({ length: isLarge(school) ? 48 : 10 }, (_, seat) => {
    const names = seat % 2 ? BOYS : GIRLS;
    const isFather = (seat + classIndex) % 3 > 0;
    // The factor 7 walks through all 16 surnames before one returns. For the primary school, with
    // a name of 7 characters, seat 1 of class 0 gets index (7 + 0 + 7) % 16 = 14, "谢".
    const surname = knownChildren.includes(`${classIndex}/${seat + 1}`)
      ? '顾'
      : SURNAMES[(seat * 7 + classIndex * 5 + name.length) % SURNAMES.length];
    // The first ten seats use the short lists, so only large classes need `combineName`.
    const givenName =
      seat < 10 ? names[(seat + classIndex * 2) % names.length] : combineName(!(seat % 2), seat + classIndex * 5);
    // A father has the surname of the child, a mother one of her own. At seat 6 of class 0, (6 +
    // 0) % 3 is 0, so the parent is a mother with the surname at 18 % 16 = 2, "李".
    return {
      name: `${surname}${givenName}`,
      gender: seat % 2 ? 'MALE' : 'FEMALE',
      parent: isFather
        ? `${surname}${FATHERS[(seat + classIndex) % 7]}`
        : `${SURNAMES[(seat * 3 + classIndex) % SURNAMES.length]}${MOTHERS[(seat + classIndex) % 7]}`,
      isFather,
    };
  });
}

/**
 * Only the primary and the middle school have a repairer in `PEOPLE`. For all others, both strings
 * are empty.
 */
export function caretaker({ id }: School): [name: string, phone: string] {
  const person = PEOPLE.find((each) =>
    each.memberships.some(({ school, role }) => school === id && role === 'repairer'),
  );
  return [person?.name ?? '', person?.phone ?? ''];
}

interface DeviceKind extends Pick<Device, 'name' | 'model' | 'type'> {
  system?: string;
  /**
   * No two kinds share a code, neither here nor in `EQUIPMENT`.
   */
  code: string;
  /** Matches the names of the areas that have such devices. */
  areas: RegExp;
  /** The number of units in each area, 1 by default. */
  perArea?: number;
  /** The service life in years. */
  years?: number;
  /** The states of single units: 6 is the sixth unit of this kind in the school. All other units are "USING". */
  states?: Record<number, DeviceUnit['state']>;
}

/**
 * Lists the kinds, not the units: a kind has `perArea` units in each area that its pattern
 * matches. In the middle school, the sprinklers match 6 floors and 13 rooms ending in "教室", which
 * makes 19 * 110 = 2,090 units.
 */
export function deviceKinds({ id, type }: School): DeviceKind[] {
  // The anchors in the patterns matter: `/^.楼$/` matches floors such as "一楼" but no buildings,
  // while `/楼$/` matches both. `/门$/` finds the gates without the guard room "门卫室".
  return [
    {
      name: '干粉灭火器',
      model: 'MFZ/ABC4',
      type: 'FIRE',
      code: 'MH',
      areas: /楼$|后厨|门卫室|配电房/,
      years: 5,
      states: { 6: 'OVERDUE', 7: 'EXPIRED' },
    },
    { name: '消火栓', model: 'SN65', type: 'FIRE', code: 'XH', areas: /^.楼$/ },
    {
      name: '高清摄像头',
      model: 'IPC-400W',
      type: 'MONITOR',
      code: 'SX',
      areas: /门$|^.楼$|田径场|餐厅/,
      states: { 5: 'SCRAPPED' },
    },
    { name: '防暴盾牌', model: 'FB-900', type: 'SECURITY', code: 'DP', areas: /门卫室/, years: 8 },
    {
      name: '饮水机',
      model: 'YS-3G',
      type: 'OTHER',
      code: 'YS',
      areas: /^.楼$|餐厅/,
      states: { 5: 'SCRAPPED' },
    },
    { name: '一键报警装置', model: 'BJ-110', type: 'TECHNICAL', system: 'ALARM', code: 'BJ', areas: /门卫室/ },
    ...(type === '幼儿园'
      ? []
      : [{ name: '电梯', model: 'TK-1000', type: 'OTHER' as const, code: 'DT', areas: /^综合楼$/ }]),
    // more than 2,000 devices, to test long lists
    ...(id === 'middle'
      ? [
          {
            name: '消防喷淋头',
            model: 'ZSTX-15',
            type: 'FIRE' as const,
            code: 'PL',
            areas: /^.楼$|教室$/,
            perArea: 110,
          },
        ]
      : []),
  ];
}
