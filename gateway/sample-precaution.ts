import type { Device, Member } from './school.ts';

/*
 * Security equipment and guards of the schools, and the standards of the district. The devices for repairs and patrols
 * are in `sample.ts`.
 */

export const SCHOOL_WITHOUT_DATA = 'nursery';

/** The number of units in an area: in use, faulty and expired. `area` is empty for units without an area. */
type Units = [area: string, using: number, faulty?: number, expired?: number];
type Equipment = Pick<Device, 'name' | 'model' | 'type'> & {
  system?: string;
  code: string;
  years?: number;
  /** The person who maintains the units, by default the caretaker. */
  manager?: string;
  units: Units[];
};

/** The equipment that each school has in addition to the devices in `sample.ts`. */
export const EQUIPMENT: Equipment[] = [
  {
    name: '防暴头盔',
    model: 'FBK-15',
    type: 'SECURITY',
    code: 'TK',
    years: 5,
    units: [
      ['门卫室', 3, 0, 1],
      ['南大门', 2],
    ],
  },
  {
    name: '橡胶警棍',
    model: 'JG-50',
    type: 'SECURITY',
    code: 'JG',
    units: [
      ['门卫室', 3],
      ['南大门', 1, 1],
    ],
  },
  {
    name: '防暴钢叉',
    model: 'GC-2',
    type: 'SECURITY',
    code: 'GC',
    manager: '保卫科值班员',
    units: [
      ['门卫室', 1, 1],
      ['-1层', 1],
      ['', 1],
    ],
  },
  {
    name: '防刺背心',
    model: 'FCF-2',
    type: 'SECURITY',
    code: 'BX',
    years: 5,
    units: [['门卫室', 1, 0, 2]],
  },
  {
    name: '应急照明灯',
    model: 'ZFZD-E5',
    type: 'FIRE',
    code: 'ZM',
    years: 8,
    units: [
      ['-1层', 4, 2],
      ['', 1],
    ],
  },
  {
    name: '红外对射探测器',
    model: 'ABT-100',
    type: 'TECHNICAL',
    system: 'PERIMETER',
    code: 'HW',
    units: [
      ['北侧门', 3, 1],
      ['田径场', 6],
      ['-1层', 0, 1],
    ],
  },
  {
    name: '人脸识别闸机',
    model: 'ZJ-200',
    type: 'TECHNICAL',
    system: 'ENTRANCE',
    code: 'ZJ',
    units: [
      ['南大门', 2],
      ['', 1],
    ],
  },
];

/** The service allows systems without a name. */
export const SYSTEMS: Record<string, string> = {
  MONITOR: '视频监控系统',
  ALARM: '一键报警系统',
  PERIMETER: '周界防护系统',
  ENTRANCE: '',
};

/** A comparison with a number. For a range, the upper bound comes first. */
export type Bound = ['GTE' | 'GT' | 'EQ' | 'LT', number] | ['RANGE', number, number];
export interface Staffing {
  fullTime?: Bound;
  partTime?: Bound;
  /** [500, 1, 'FULL_TIME']: for every 500 additional people, the school needs one more full-time guard. */
  step?: [people: number, guards: number, kind: 'FULL_TIME' | 'PART_TIME'];
}
interface Grade {
  /** The number of pupils and staff. */
  people?: Bound;
  boarders?: Bound;
  guards?: Staffing;
  guardsForBoarders?: Staffing;
}

/** The district's grades for schools with up to 2000 people, the largest first. Larger schools get `UNKNOWN_GRADE`. */
export const GRADES: Grade[] = [
  {
    people: ['RANGE', 2000, 1000],
    boarders: ['GTE', 500],
    guards: { fullTime: ['GTE', 6], partTime: ['RANGE', 4, 2], step: [500, 1, 'FULL_TIME'] },
    guardsForBoarders: { fullTime: ['GTE', 8], step: [300, 1, 'PART_TIME'] },
  },
  {
    people: ['RANGE', 999, 500],
    boarders: ['LT', 500],
    guards: { fullTime: ['GTE', 5], partTime: ['GTE', 2], step: [200, 1, 'PART_TIME'] },
  },
  { people: ['RANGE', 499, 100], guards: { fullTime: ['GTE', 4], partTime: ['GTE', 1] } },
  { people: ['LT', 100], guards: { fullTime: ['GTE', 4], partTime: ['GTE', 1] } },
  // a grade without criteria, which no school gets
  {},
];
export const UNKNOWN_GRADE = 10;

/** The required number of units in the grades 1 to 4. The list is empty if there is no requirement. */
export const REQUIRED_UNITS: Record<string, number[]> = {
  防暴头盔: [10, 8, 6, 4],
  防暴盾牌: [6, 4, 3, 2],
  橡胶警棍: [10, 8, 6, 4],
  防暴钢叉: [6, 4, 3, 2],
  防刺背心: [10, 8, 6, 4],
  强光手电: [],
};

export interface Guard {
  name?: string;
  age: number | string;
  /** 1 and 3 mean a high risk. */
  state?: number | string;
  post: string;
  phone?: string;
  fullTime: boolean;
}

/** Details about the schools' own guards, by member id. */
export const OWN_GUARDS: Record<string, Pick<Guard, 'age' | 'state'>> = {
  'primary-guard': { age: 46, state: 0 },
  'primary-guard2': { age: 57, state: 2 },
  'middle-guard': { age: 41 },
};
/** Guards from a security company, by school. */
export const COMPANY_GUARDS: Record<string, Guard[]> = {
  primary: [
    { name: '冯保国', age: '61', state: '3', post: '夜班保安', phone: '13700000301', fullTime: false },
    { name: '贺长林', age: 39, state: 1, post: '保安', fullTime: true },
    { name: '钱 进', age: 55, state: 2, post: '护学岗', phone: '13700000303', fullTime: false },
  ],
  middle: [
    { name: '欧阳守正', age: 52, post: '保安队长', phone: '13700000304', fullTime: true },
    { age: 58, post: '临时顶岗', fullTime: false },
  ],
};

interface Team {
  key: string;
  name: string;
  isOptional?: true;
  members: Member['role'][];
  duties: Partial<Record<Member['role'], [duty: string, responsibility: string]>>;
}

export const TEAMS: Team[] = [
  {
    key: '1',
    name: '学校安全工作领导小组',
    members: ['principal', 'dispatcher'],
    duties: {
      principal: ['分管领导', '全面负责学校安全工作，每月主持一次安全例会，签批隐患整改方案。'],
      dispatcher: ['安全主任', '组织日常巡查与隐患整改，向教育局报送安全情况，安排应急演练。'],
    },
  },
  {
    key: '2',
    name: '护校安全值班小组',
    members: ['dispatcher', 'teacher', 'guard'],
    duties: {
      dispatcher: ['值班长', '安排上学、放学时段的护学岗，遇突发情况先疏散学生再报告。'],
      teacher: ['值班教师', '提前十分钟到岗，引导学生有序进出校门，看护未被接走的学生。'],
      guard: ['门岗', '核验来访人员，检查随身物品，阻止无关人员和车辆进入校园。'],
    },
  },
  {
    key: '3',
    name: '义务消防队',
    isOptional: true,
    members: ['repairer', 'guard'],
    duties: {
      repairer: ['队长', '每周检查灭火器和消火栓，初起火灾时切断电源并组织扑救。'],
      guard: ['队员', '打开疏散通道和消防车通道，引导消防车辆进校。'],
    },
  },
];
