import { isStaff } from './directory.ts';
import { refuse, requireFields, type Feature, type Json } from './router.ts';
import {
  COMPANY_GUARDS,
  EQUIPMENT,
  GRADES,
  OWN_GUARDS,
  REQUIRED_UNITS,
  SCHOOL_WITHOUT_DATA,
  SYSTEMS,
  TEAMS,
  UNKNOWN_GRADE,
  type Bound,
  type Guard,
  type Staffing,
} from './sample-precaution.ts';
import { caretaker } from './sample.ts';
import type { DeviceUnit, Member, School, World } from './school.ts';

type Unit = Omit<DeviceUnit, 'area' | 'areaId'> & Partial<Pick<DeviceUnit, 'area' | 'areaId'>>;

const DAY = 24 * 3_600_000;
const count = <T>(list: readonly T[], matches: (one: T) => boolean) => list.filter(matches).length;
const isFaulty = ({ state }: Unit) => state === 'REPAIRING';
const isExpired = ({ state }: Unit) => state === 'EXPIRED';
const isInUse = (unit: Unit) => !isFaulty(unit) && !isExpired(unit);
const isOld = ({ age }: Guard) => Number(age) > 55;
const isRisky = ({ state }: Guard) => ['1', '3'].includes(`${state}`);

function fits(value: number, [logic, bound, min = 0]: Bound): boolean {
  const holds = { GTE: value >= bound, GT: value > bound, EQ: value === bound, LT: value < bound };
  return logic === 'RANGE' ? value >= min && value <= bound : holds[logic];
}

const groupByDeviceAndArea = (units: readonly Unit[]): Unit[][] => [
  ...Map.groupBy(units, ({ deviceId, areaId }) => `${deviceId} ${areaId}`).values(),
];

function createUnits(world: World, { id: domain, ...school }: School): Unit[] {
  const [caretakerName, phone] = caretaker({ id: domain, ...school });
  return EQUIPMENT.flatMap(({ units, years, code, manager = caretakerName, ...kind }, index) => {
    const id = `${domain}-kept-${index + 1}`;
    const mobile = manager === caretakerName ? phone : '';
    const device = { id, domain, system: null, manager, mobile, ...kind };
    const unitsWithArea = units.flatMap(([name, using, faulty = 0, expired = 0]) => {
      const own = world.areas.find((area) => area.domain === domain && area.name === name);
      const area = name ? { id: own?.id ?? `${domain}-basement`, name: own?.fullName ?? name } : undefined;
      const counts = { USING: using, REPAIRING: faulty, EXPIRED: expired } as const;
      return (['USING', 'REPAIRING', 'EXPIRED'] as const).flatMap((state) =>
        Array.from({ length: counts[state] }, () => ({ state, area, areaId: area?.id })),
      );
    });
    return unitsWithArea.map((unit, number): Unit => {
      const end = Date.now() + (unit.state === 'EXPIRED' ? -35 : 300 + number * 20) * DAY;
      return {
        id: `${id}-${number + 1}`,
        domain,
        deviceId: id,
        device,
        type: kind.type,
        images: '',
        gainType: 'SELF',
        ...unit,
        code: number ? `${code}-${String(number + 1).padStart(3, '0')}` : '',
        configTime: end - (years ?? 3) * 365 * DAY,
        expiredTime: years ? end : null,
      };
    });
  });
}

const boundFields = (name: string, [logic, max, min]: Bound | [] = []): Json => ({
  [`${name}Select`]: !!logic,
  [`${name}Logic`]: logic,
  [`${name}Max`]: max,
  [`${name}Min`]: min,
});
const staffingFields = (name: string, rule?: Staffing): Json => ({
  [`${name}SecuritySelect`]: !!rule,
  ...boundFields(`${name}Fulltime`, rule?.fullTime),
  ...boundFields(`${name}Parttime`, rule?.partTime),
  [`${name}AddNum`]: rule?.step?.[0],
  [`${name}SecurityNum`]: rule?.step?.[1],
  [`${name}SecurityType`]: rule?.step?.[2],
});
const criteria: Json[] = GRADES.map(({ people, boarders }, index) => ({
  schoolGrades: index + 1,
  ...boundFields('students', people),
  ...boundFields('boardingStudents', boarders),
}));
const underscored = (record: Json) =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [name.replace(/[A-Z]/g, (sign) => `_${sign.toLowerCase()}`), value]),
  );

/** The safety staff, equipment and technical systems of a school, and the standards of the district. */
export const precaution: Feature = ({ emergency }, world) => {
  const ownUnits = new Map(world.schools.map((school) => [school.id, createUnits(world, school)]));
  const hasData = ({ id }: School) => id !== SCHOOL_WITHOUT_DATA;

  const unitsOf = (school: School): Unit[] => {
    if (!hasData(school)) return [];
    const shared = world.units
      .filter(({ domain, state }) => domain === school.id && state !== 'SCRAPPED')
      // areas need their full name, as several buildings have a "一楼"
      .map((unit) => ({
        ...unit,
        area: { id: unit.areaId, name: world.area(unit.areaId)?.fullName ?? unit.area.name },
      }));
    return [...shared, ...ownUnits.get(school.id)!];
  };
  const equipmentOf = (school: School, types: readonly (string | undefined)[] = ['FIRE', 'SECURITY']) =>
    unitsOf(school).filter(({ type }) => types.includes(type));
  const systemOf = ({ type, device }: Unit) => (type === 'MONITOR' ? type : device.system);
  const technicalOf = (school: School, system?: string) =>
    unitsOf(school).filter((unit) => {
      const code = systemOf(unit);
      return code && code in SYSTEMS && (!system || code === system);
    });

  const staffOf = ({ id }: School) => world.members.filter((member) => member.domain === id && isStaff(member));
  const guardsOf = (school: School): Guard[] => {
    if (!hasData(school)) return [];
    const employed = staffOf(school).filter(({ role }) => role === 'guard');
    return [
      ...employed.map(({ id, name, phone, title }) => ({
        name,
        phone,
        post: title,
        fullTime: true,
        ...(OWN_GUARDS[id] ?? { age: 40 }),
      })),
      ...(COMPANY_GUARDS[school.id] ?? []),
    ];
  };
  const summaryOf = (guards: Guard[]) => ({
    fullTime: count(guards, ({ fullTime }) => fullTime),
    partTime: count(guards, ({ fullTime }) => !fullTime),
    old: count(guards, isOld),
    risky: count(guards, isRisky),
  });

  const gradeOf = (people: number) =>
    GRADES.findIndex((grade) => grade.people && fits(people, grade.people)) + 1 || UNKNOWN_GRADE;
  /** Returns the required and actual numbers of units. `UNKNOWN_GRADE` has the requirements of grade 1. */
  const compare = (school: School, grade: number) =>
    Object.entries(REQUIRED_UNITS).map(([name, numbers]) => ({
      name,
      standardNum: numbers[grade === UNKNOWN_GRADE ? 0 : grade - 1] ?? null,
      realNum: count(equipmentOf(school), ({ device }) => device.name === name),
    }));
  const gradeNow = (school: School) =>
    gradeOf(
      count(world.members, ({ domain, userType }) => domain === school.id && userType === 'STUDENT') +
        staffOf(school).length,
    );

  emergency.post('/v1/patrol/findPatrol', ({ school, body }) => {
    requireFields(body, 'studentNum', 'boardingStudentNum');
    const guards = guardsOf(school);
    const { fullTime, partTime, old, risky } = summaryOf(guards);
    const grade = gradeOf(Number(body.studentNum) + staffOf(school).length);
    const rule = GRADES[grade - 1]?.guards;
    const text = ([logic, max, min]: Bound) => (logic === 'RANGE' ? `${min}-${max}人` : `${max}人及以上`);
    const required = [
      rule?.fullTime && `专职保安人员${text(rule.fullTime)}`,
      rule?.partTime && `兼职保安人员${text(rule.partTime)}`,
    ];
    return {
      belowAge: old,
      gwCount: risky,
      map_r: {
        status: !!rule?.fullTime && fits(fullTime, rule.fullTime) && (!rule.partTime || fits(partTime, rule.partTime)),
        schoolGrades: `${grade}`,
        patrolInfo: rule ? required.filter(Boolean).join('，') : '由区教育局会同公安机关核定',
        fulltimeParolNum: fullTime,
        parttimeParolNum: partTime,
      },
      map_w: {
        schoolGrade: `${grade}`,
        group: criteria.map(underscored),
        list: GRADES.slice(0, 4).map((_, index) => ({
          grade: index + 1,
          children: compare(school, index + 1).map(({ name, standardNum }) => ({
            equipment_name: name,
            number: standardNum,
            peizhi: 0,
            school_grades: index + 1,
          })),
        })),
      },
    };
  });
  emergency.post('/v1/standard/findRfStandard', () => ({
    group: criteria,
    list: GRADES.flatMap(({ guards, guardsForBoarders }, index) =>
      guards
        ? {
            schoolGrades: index + 1,
            ...staffingFields('students', guards),
            ...staffingFields('boardingStudents', guardsForBoarders),
          }
        : [],
    ),
  }));

  emergency.post('/v1/dcGroups/teams/findAll', ({ school, body }) => {
    const membersOf = (roles: Member['role'][]) =>
      roles.flatMap((wanted) => staffOf(school).filter(({ role }) => role === wanted));
    if (body.groupkey) {
      const team = TEAMS.find(({ key }) => key === body.groupkey);
      if (!team) throw refuse(1001, '');
      const list = membersOf(team.members).map(({ name, phone, role }, index) => {
        const [duty, responsibility] = team.duties[role] ?? [];
        // the service returns some members with other field names
        const person = index % 2 ? { Aname: name, mobile: phone } : { name, phone };
        return { ...person, duty, responsibility };
      });
      return { list };
    }
    if (!hasData(school)) return { list: [], otherList: [] };
    const teams = (isOptional?: true) =>
      TEAMS.filter((team) => team.isOptional === isOptional).map(({ key, name, members }) => ({
        groupkey: key,
        teamname: name,
        count: membersOf(members).length,
      }));
    const { fullTime, partTime, old, risky } = summaryOf(guardsOf(school));
    return {
      list: teams(),
      patrol: {
        id: '5',
        groupname: '学校保安队伍',
        peopletotal: `${fullTime}`,
        peoplenostate: `${partTime}`,
        belowAge: `${old}`,
        gwNum: risky,
      },
      otherList: teams(true),
    };
  });
  emergency.post('/v1/patrol/findAll', ({ school }) =>
    guardsOf(school).map(({ fullTime: _, ...guard }) => ({
      ...guard,
      ...(guard.name && {
        idFrontUrl: world.document('居民身份证', guard.name),
        idRearUrl: world.document('居民身份证（反面）', guard.name),
        certificationUrl: world.document('保安员证', guard.name),
      }),
    })),
  );

  emergency.post('/v2/material/standards', ({ school }) => {
    if (!hasData(school)) return null;
    const list = compare(school, gradeNow(school));
    const needed = list.filter(({ standardNum }) => standardNum);
    const met = count(needed, ({ standardNum, realNum }) => realNum >= standardNum!);
    return { data: { rate: met / needed.length, list } };
  });
  emergency.post('/v2/material/staticsFaultAndExpiredNumber', ({ school }) => {
    const units = equipmentOf(school);
    return units.length ? { faultNumber: count(units, isFaulty), expiredNumber: count(units, isExpired) } : null;
  });
  const stateCounts = (units: readonly Unit[]) => ({
    usingNumber: count(units, isInUse),
    exceptionNumber: count(units, isFaulty),
    expiredNumber: count(units, isExpired),
  });
  emergency.post('/v2/material/staticsDeviceStateNum', ({ school, query }) => {
    const units = equipmentOf(school, [query['type']]);
    return units.length ? { totalNumber: units.length, ...stateCounts(units) } : null;
  });
  const searchUnits = (units: readonly Unit[], words = '') =>
    units.filter(({ device, area }) => device.name.includes(words) || area?.name.includes(words));
  emergency.post('/v2/material/staticsDeviceAreaStateNum', ({ school, query }) =>
    groupByDeviceAndArea(searchUnits(equipmentOf(school, [query['type']]), query['search'])).map((units) => {
      const { deviceId: id, device, area, areaId } = units[0]!;
      return { id, name: device.name, area, areaId, ...stateCounts(units) };
    }),
  );
  /** Returns the units of a device in an area, or without an area if `areaId` is empty. */
  const unitsIn = (units: readonly Unit[], device: string, areaId = '') =>
    units.filter((unit) => unit.deviceId === device && (unit.areaId ?? '') === areaId);
  emergency.post('/v2/material/findDeviceItemDetail/:device', ({ school, params, query }) =>
    unitsIn(equipmentOf(school), params.device, query['areaId']).filter(({ state }) =>
      query['state']?.split(',').includes(state),
    ),
  );

  emergency.post('/v2/technical/staticsFaultNumber', ({ school }) => {
    const units = technicalOf(school);
    return units.length ? { faultNumber: count(units, isFaulty) } : null;
  });
  emergency.post('/v2/technical/findAllSystemList', ({ school }) =>
    Object.entries(SYSTEMS).flatMap(([id, sysName]) => {
      const units = technicalOf(school, id);
      return units.length ? { id, sysName, countNumber: units.length, faultNumber: count(units, isFaulty) } : [];
    }),
  );
  emergency.post('/v2/technical/getSystemCount/:system', ({ school, params }) => {
    const units = technicalOf(school, params.system);
    const faultNumber = count(units, isFaulty);
    if (!units.length) return null;
    const failureRate = Math.round((faultNumber / units.length) * 1000) / 10;
    return { sumNumber: units.length, faultNumber, failureRate };
  });
  emergency.post('/v2/technical/getSingleSystemList/:system', ({ school, params, query }) =>
    groupByDeviceAndArea(searchUnits(technicalOf(school, params.system), query['search'])).map((units) => {
      const { deviceId, device, area, areaId } = units[0]!;
      return {
        deviceId,
        name: device.name,
        area,
        areaId,
        amountNumber: units.length,
        faultNumber: count(units, isFaulty),
      };
    }),
  );
  emergency.post('/v2/technical/findTechnicalInfo/:device', ({ school, params }) =>
    groupByDeviceAndArea(technicalOf(school).filter(({ deviceId }) => deviceId === params.device)).map((units) => {
      const { deviceId, area, areaId } = units[0]!;
      const faultNumber = count(units, isFaulty);
      return { deviceId, area, areaId, normalNumber: units.length - faultNumber, faultNumber };
    }),
  );
  const deviceInfo = ({ device, code, area, configTime }: Unit) => ({
    name: device.name,
    type: device.model,
    code,
    area,
    time: configTime,
    createTime: configTime,
  });
  emergency.post('/v2/technical/getNormalInfo/:device', ({ school, params, query }) =>
    unitsIn(technicalOf(school), params.device, query['areaId'])
      .filter((unit) => !isFaulty(unit))
      .map(deviceInfo),
  );
  emergency.post('/v2/technical/findFaultInfoById/:device', ({ school, params, query }) =>
    unitsIn(technicalOf(school), params.device, query['areaId']).filter(isFaulty).map(deviceInfo),
  );
};
