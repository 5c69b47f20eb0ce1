/*
 * Keeps the roll calls of classes in memory, and answers requests to list, read, add and change
 * them and to add up their counts. At the start it fills `records` with samples for today and the
 * past school days; later requests read and change that same list. A record covers one class on
 * one day and holds up to two half-days. Routes for single classes first pass through
 * `callableClassOf`, which decides whether the member may handle the class, while the statistics
 * check the permission in `sumsFor`. Counts aren't stored but computed from the missing pupils on
 * each request.
 */
import { dayText, isHoliday, midnight, monday } from './calendar.ts';
import { paged } from './query.ts';
import { refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { nameInGrade, type Member, type SchoolClass } from './school.ts';

/** 1 is the morning, 2 is the afternoon. */
type HalfDay = 1 | 2;
/**
 * These texts end the field names in `toJson`, such as `totalCountAm`. The keys are also the
 * accepted values of `timeType`.
 */
const HALF_DAYS = { 1: 'Am', 2: 'Pm' } as const;

/**
 * `missingOf` accepts just these values from a request, and `countsOf` counts them separately.
 */
const STATES = { sick: 2, personal: 3, truant: 4 } as const;
type State = (typeof STATES)[keyof typeof STATES];

/** The facts that the app sends with each roll call, besides the half-day. */
const RECORD_FIELDS = ['date', 'classId', 'className', 'gradeId', 'gradeName', 'dayOfWeek', 'weekOfSemester'];

interface Missing {
  studentId: string;
  studentName: string;
  state: State;
  remark: string;
}

/** The roll calls of a class on one day. `missing` has an entry for each roll call. */
interface RollCall {
  id: string;
  domain: string;
  /**
   * The timestamp of midnight, so that two values for the same day can be compared with `===`.
   */
  day: number;
  /**
   * The object from `world.classes` itself, not a copy: the statistics and the adding of roll
   * calls compare it by identity.
   */
  schoolClass: SchoolClass;
  creator: string;
  /**
   * A half-day without an entry wasn't called yet. An empty list means that it was called and
   * nobody was missing.
   */
  missing: Partial<Record<HalfDay, Missing[]>>;
}

/**
 * The missing pupils in every school. `place` is the class index and the seat. The absence lasted from `first` to
 * `last` school days ago.
 */
const SAMPLES: [place: string, first: number, last: number, state: State, remark: string, half?: HalfDay][] = [
  ['0/3', 3, 1, STATES.sick, '发烧'],
  ['0/8', 5, 5, STATES.personal, '外婆过寿', 2],
  ['0/5', 7, 6, STATES.sick, '水痘隔离'],
  ['1/2', 1, 0, STATES.sick, '咳嗽'],
  ['1/9', 4, 4, STATES.truant, ''],
  ['2/7', 2, 0, STATES.sick, '肠胃炎'],
  ['2/1', 6, 6, STATES.personal, '办理证件', 1],
  ['3/4', 1, 1, STATES.truant, '家长未联系上', 2],
  ['4/6', 3, 0, STATES.personal, '参加比赛'],
  ['4/10', 5, 4, STATES.sick, ''],
  ['5/5', 2, 2, STATES.sick, '扭伤脚踝'],
];
/**
 * Must not be less than the largest `first` in the samples, or the start of that absence has no
 * record.
 */
const PAST_SCHOOL_DAYS = 8;
/** The indexes of the classes whose roll was already called this morning. */
const CALLED_TODAY = [1, 2, 4];

/**
 * Returns the week of the semester, or null before mid-February of last year. Vacations belong to the previous
 * semester, so that roll calls work all year.
 */
function weekOf(day: number): number | null {
  const year = new Date().getFullYear();
  // Months count from 0, so these are 16 February and 1 September of both years. They must stay in
  // ascending order, because `findLast` takes the latest start that isn't after the day.
  const starts = [year - 1, year].flatMap((each) => [new Date(each, 1, 16), new Date(each, 8, 1)]);
  const start = starts.map((each) => monday(each.getTime())).findLast((each) => each <= day);
  // Compares Mondays, so all days of a week get the same number: 14 days between them give week 3.
  // Rounding absorbs the hour that a clock change adds or removes.
  return start === undefined ? null : Math.round((monday(day) - start) / (7 * 24 * 3_600_000)) + 1;
}

export const rollCalls: Feature = ({ attendance }, world) => {
  const records: RollCall[] = [];

  // The order of `world.members` matters, because the samples use the position in this list as the
  // seat.
  const pupils = (classId: string) =>
    world.members.filter((member) => member.userType === 'STUDENT' && member.classId === classId);
  // Computed at each call, so that the limits for adding and changing roll calls move on at
  // midnight while the server runs.
  const today = () => midnight(Date.now());
  const add = (record: Omit<RollCall, 'id'>) => {
    // Ids come from the length of the list, so they stay unique only as long as records aren't
    // removed.
    const added = { ...record, id: `roll-call-${records.length + 1}` };
    records.push(added);
    return added;
  };

  // The index in this list is the number of school days ago. Today is at 0, even on a weekend or a
  // holiday.
  const schoolDays = [today()];
  for (let day = midnight(today(), -1); schoolDays.length <= PAST_SCHOOL_DAYS; day = midnight(day, -1)) {
    if (![0, 6].includes(new Date(day).getDay()) && !isHoliday(day)) schoolDays.push(day);
  }
  for (const { id: domain } of world.schools) {
    const classes = world.classes.filter((each) => each.domain === domain);
    for (const [index, schoolClass] of classes.entries()) {
      const missing = (ago: number, half: HalfDay) =>
        SAMPLES.filter(([place, first, last, , , only]) => {
          // The slash keeps class 1 from matching a place such as "10/3". With `first` 3 and
          // `last` 1, a pupil is missing 3, 2 and 1 school days ago. Without a `half`, the absence
          // counts for both half-days.
          return place.startsWith(`${index}/`) && ago <= first && ago >= last && (only ?? half) === half;
        }).map(([place, , , state, remark]): Missing => {
          // Seats count from 1. Each school that has the class needs a pupil in that seat, or the
          // start fails here.
          const { id, name } = pupils(schoolClass.id)[Number(place.split('/')[1]) - 1]!;
          return { studentId: id, studentName: name, state, remark };
        });
      schoolDays.forEach((day, ago) => {
        // An `ago` of 0 is today, which gets a record just for the classes in `CALLED_TODAY`.
        if (!ago && !CALLED_TODAY.includes(index)) return;
        const creator = world.member(schoolClass.headTeacherId)?.name ?? '教务处';
        // Today `ago` is 0, and spreading 0 adds nothing, so the afternoon can still be called.
        const missingByHalf = { 1: missing(ago, 1), ...(ago && { 2: missing(ago, 2) }) };
        add({ domain, day, schoolClass, creator, missing: missingByHalf });
      });
    }
  }

  /** Head teachers may call the roll only in their own class. */
  const callableClassesOf = (member: Member) => {
    if (member.userType !== 'STAFF' || !world.hasPermission(member, 'studentAtt:*')) return [];
    const classes = world.classes.filter(({ domain }) => domain === member.domain);
    const own = classes.filter(({ headTeacherId }) => headTeacherId === member.id);
    // Staff with the permission who lead no class may call the roll in all classes of their
    // school.
    return own.length ? own : classes;
  };
  const callableClassOf = ({ member }: Call, classId: string) => {
    // Searches only the allowed classes, so an unknown class is refused in the same way as a
    // forbidden one.
    const schoolClass = callableClassesOf(member).find(({ id }) => id === classId);
    if (!schoolClass) throw refuse(1104, '您没有对应操作权限');
    return schoolClass;
  };
  const recordOf = (call: Call, id: string) => {
    const record = records.find((each) => each.id === id);
    if (!record) throw refuse(404, '不存在该记录或已被删除');
    // Called for its refusal; the returned class isn't needed.
    callableClassOf(call, record.schoolClass.id);
    return record;
  };

  const countsOf = ({ schoolClass, missing }: RollCall, half: HalfDay) => {
    const entries = missing[half];
    // Undefined keeps a half-day without a roll call apart from one with zero missing pupils.
    if (!entries) return undefined;
    const total = pupils(schoolClass.id).length;
    const count = (state: State) => entries.filter((each) => each.state === state).length;
    // For example, 40 pupils with 2 sick and 1 truant give 37 normal.
    return {
      total,
      normal: total - entries.length,
      sick: count(STATES.sick),
      personal: count(STATES.personal),
      truant: count(STATES.truant),
    };
  };
  const toJson = (record: RollCall) => {
    const { id, day, schoolClass } = record;
    const halves = ([1, 2] as const).map((half) => {
      const name = HALF_DAYS[half];
      const counts = countsOf(record, half);
      // Without counts, `amEnabled` or `pmEnabled` is 0, and the undefined fields disappear from
      // the JSON.
      return {
        [`${name.toLowerCase()}Enabled`]: counts ? 1 : 0,
        [`totalCount${name}`]: counts?.total,
        [`normalCount${name}`]: counts?.normal,
        [`leaveSick${name}`]: counts?.sick,
        [`leavePersonal${name}`]: counts?.personal,
        [`absenceCount${name}`]: counts?.truant,
      };
    });
    return {
      id,
      classId: schoolClass.id,
      className: schoolClass.name,
      gradeId: `${schoolClass.domain}-${schoolClass.grade}`,
      gradeName: schoolClass.grade,
      date: dayText(day),
      dayOfWeek: new Date(day).getDay(),
      weekOfSemester: weekOf(day),
      ...halves[0],
      ...halves[1],
    };
  };

  /** Refuses pupils of other classes and invalid remarks. */
  const missingOf = ({ body }: Call, { id }: SchoolClass): Missing[] => {
    const names = new Map(pupils(id).map((pupil) => [pupil.id, pupil.name]));
    // An empty list passes and means that nobody is missing.
    requireFields(body, 'studentCheckItemList.remark');
    return (body.studentCheckItemList as Json[]).map(({ studentId, studentName, state, remark = '' }) => {
      // The id and the name must belong to the same pupil. The check for an empty name stops an
      // unknown id without a name, where both sides would be undefined.
      const isPupil = !!studentName && names.get(studentId) === studentName;
      // A remark is empty or has 2 to 12 characters, without a space at either end.
      if (!isPupil || !Object.values(STATES).includes(state) || (remark && !/^\S.{0,10}\S$/.test(remark)))
        throw refuse(400, '点名内容有误');
      return { studentId, studentName, state, remark };
    });
  };
  const halfOf = ({ body }: Call): HalfDay => {
    const { timeType } = body.studentCheck;
    // The fields must be present, but the names, the grade and the week in a record come from the
    // server's own data.
    requireFields(body.studentCheck, ...RECORD_FIELDS);
    if (!(timeType in HALF_DAYS)) throw refuse(400, '请选择上午或下午');
    return timeType;
  };

  attendance.get('/v1/appapi/studentcheck/classes', ({ member }) =>
    callableClassesOf(member).map(({ id, name, domain, grade }) => ({
      id,
      name,
      grade: { id: `${domain}-${grade}`, name: grade },
    })),
  );
  attendance.get('/v1/appapi/studentcheck/classes/:id/students', (call) =>
    pupils(callableClassOf(call, call.params.id).id).map(({ id, name }) => ({ id, name })),
  );
  attendance.get('/v1/appapi/studentcheck/page', (call) => {
    const { id } = callableClassOf(call, call.query['classId']!);
    // `filter` makes a new list, so sorting the newest first doesn't change the order of
    // `records`.
    const own = records.filter(({ schoolClass }) => schoolClass.id === id).sort((a, b) => b.day - a.day);
    return paged(own.map(toJson), { page: call.query['page'], size: call.query['limit'] });
  });
  attendance.get('/v1/appapi/studentcheck/record', (call) => {
    const { id } = callableClassOf(call, call.query['classId']!);
    const record = records.find(({ schoolClass, day }) => schoolClass.id === id && dayText(day) === call.query['date']);
    return record && toJson(record);
  });
  attendance.get('/v1/appapi/studentcheck/timeInfo', ({ query }) => {
    // A time without an offset is read as local time, whereas a date alone would be read as UTC
    // and could fall on another day.
    const day = midnight(Date.parse(`${query['date']}T00:00`));
    const week = weekOf(day);
    return { day: new Date(day).getDay(), weekNum: week && { week } };
  });

  /** Returns a function that adds up the counts of some classes. The `timeType` 0 means both half-days. */
  const sumsFor = ({ school, query, member }: Call) => {
    if (member.userType !== 'STAFF' || !world.hasPermission(member, 'studentAtt:*'))
      throw refuse(1104, '您没有对应操作权限');
    // "1" or "2" selects one half-day. Other values except "0" select none, which leads to no
    // sums.
    const halves = ([1, 2] as const).filter((half) => ['0', String(half)].includes(query['timeType']!));
    const ofDay = records.filter(({ domain, day }) => domain === school.id && dayText(day) === query['date']);
    return (classes: SchoolClass[]) => {
      // With both half-days, a class of 40 pupils adds 80 to the total if both were called.
      const counts = ofDay
        .filter(({ schoolClass }) => classes.includes(schoolClass))
        .flatMap((record) => halves.flatMap((half) => countsOf(record, half) ?? []));
      const sum = (of: keyof (typeof counts)[number]) => counts.reduce((all, each) => all + each[of], 0);
      const missing = { leave_sick: sum('sick'), leave_personal: sum('personal'), absence_count: sum('truant') };
      return counts.length ? { total_count: sum('total'), normal_count: sum('normal'), ...missing } : undefined;
    };
  };
  const classesOf = ({ school }: Call) => world.classes.filter(({ domain }) => domain === school.id);
  attendance.get('/v1/appapi/studentcheck/statistics/school', (call) => {
    const classes = classesOf(call);
    const sums = sumsFor(call)(classes);
    // `count` includes all pupils of the school, while the sums include only classes whose roll
    // was called.
    return { count: classes.flatMap(({ id }) => pupils(id)).length, result: sums ? [sums] : [] };
  });
  attendance.get('/v1/appapi/studentcheck/statistics/class', (call) => {
    const sumsOf = sumsFor(call);
    return classesOf(call).map((schoolClass) => {
      const sums = sumsOf([schoolClass]);
      return {
        grade_name: schoolClass.grade,
        class_name: nameInGrade(schoolClass),
        per: sums && sums.normal_count / sums.total_count,
        ...sums,
      };
    });
  });

  // Must come after "page", "record" and the other paths with one segment, because the router
  // takes the first match and ":id" would match them too.
  attendance.get('/v1/appapi/studentcheck/:id', (call) => {
    const record = recordOf(call, call.params.id);
    const itemList = ([1, 2] as const).flatMap((timeType) =>
      (record.missing[timeType] ?? []).map((each) => ({ ...each, timeType })),
    );
    return { studentCheck: toJson(record), itemList, creator: { name: record.creator } };
  });
  attendance.post('/v1/appapi/studentcheck', (call) => {
    const { classId, date } = call.body.studentCheck;
    const schoolClass = callableClassOf(call, classId);
    const half = halfOf(call);
    const day = midnight(Date.parse(`${date}T00:00`));
    // Written as a negation so that an invalid date, which gives NaN, is refused as well.
    if (!(day <= today())) throw refuse(400, '不能为以后的日期点名');
    const missing = missingOf(call, schoolClass);
    // Comes after the checks of the request, so that a refused one doesn't leave an empty record.
    // The second half-day joins the record of the first, whose creator stays.
    const record =
      records.find((each) => each.schoolClass === schoolClass && each.day === day) ??
      add({ domain: schoolClass.domain, day, schoolClass, creator: call.member.name, missing: {} });
    if (record.missing[half]) throw refuse(409, '该时段已点名');
    record.missing[half] = missing;
    return toJson(record);
  });
  attendance.put('/v1/appapi/studentcheck', (call) => {
    const record = recordOf(call, call.body.studentCheck.id);
    const half = halfOf(call);
    // The day comes from the stored record, not from the date in the request.
    if (record.day !== today()) throw refuse(409, '只能修改当天的点名');
    if (!record.missing[half]) throw refuse(409, '该时段还未点名');
    // The new list replaces the old one completely. If `missingOf` refuses it, the old one stays.
    record.missing[half] = missingOf(call, record.schoolClass);
  });
};
