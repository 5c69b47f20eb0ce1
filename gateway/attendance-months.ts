/*
 * Answers queries about attendance from a world object held in memory. A date or month text
 * becomes a period through `periodOf`, the period selects punches and leaves, and `countsOf` and
 * the record functions turn these into the response. The summary handlers work on groups of
 * members at one point of a rule, while the month handlers share one calculation for a single
 * person. Handlers stop by throwing a refusal, so the code after a check can rely on it. While the
 * feature is being registered, it also sends the sample notifications at the end, whose record ids
 * fit the handler for single punches.
 */
import { dayText, midnight, periodOf, schoolDays } from './calendar.ts';
import {
  PUPILS_RULE,
  STAFF_RULE,
  STATUS,
  countsOf,
  dueAt,
  findPunch,
  hasPunched,
  isOnLeave,
  leaveRecord,
  leavesOf,
  punchRecord,
  punchesOf,
  type PunchPoint,
  type PunchRule,
} from './punches.ts';
import { requireFields, refuse, type Call, type Feature } from './router.ts';
import { nameInGrade, type Member } from './school.ts';

/** A school's attendance on a day, a person's attendance in a month, and single punches. */
export const attendanceMonths: Feature = ({ attendance }, world) => {
  // Throws instead of returning a result, so a handler can call it as a plain statement and go on
  // only if access is allowed.
  const check = (allowed: boolean) => {
    if (!allowed) throw refuse(1004, '您无权限访问');
  };

  const rules = [PUPILS_RULE, STAFF_RULE];
  // Pairs each school day of the period with each point of the rule and drops the pairs whose due
  // time is still ahead. With points due at 7:30 and 17:00, a request at noon for the same day
  // gets just the first. A date without school days gives an empty list.
  const pointsOn = (date: string, { points }: PunchRule) =>
    schoolDays(periodOf(date)).flatMap((day) => points.filter((point) => dueAt(day, point) <= Date.now()));
  const numbersOf = (members: readonly Member[], date: string, point: PunchPoint) => {
    // Points are compared by identity, so `point` must be the very object that the punches refer
    // to, not a copy with the same id.
    const punches = punchesOf(world, members, periodOf(date)).filter((punch) => punch.point === point);
    // The empty list keeps leave out of these counts. `leaveNum` below is worked out per member
    // instead, by asking who is on leave at the moment when the point is due.
    const { normalCount, beLateCount, leaveEarlyCount, leaveCount, truantCount } = countsOf(punches, []);
    return {
      allNum: members.length,
      normalNum: normalCount,
      lateNum: beLateCount,
      earlyNum: leaveEarlyCount,
      leaveNum: members.filter((member) => isOnLeave(world, member, dueAt(periodOf(date).start, point))).length,
      // `leaveCount` is the number of missing punches, not of leave
      noneNum: leaveCount + truantCount,
    };
  };
  // An empty `grade` selects all classes of the school.
  const classesOf = ({ school }: Call, grade: string) =>
    world.classes.filter((one) => one.domain === school.id && (!grade || one.grade === grade));
  /** Returns the classes or departments to which a rule applies, with their members. */
  const groupsOf = (call: Call, { userType }: PunchRule) => {
    // Narrows by school and user type first, so the filters below need to compare only the class
    // or department id. The name's key differs between the two branches, `className` or
    // `organizationName`, and reaches the response unchanged.
    const members = world.members.filter((one) => one.domain === call.school.id && one.userType === userType);
    if (userType === 'STUDENT') {
      return classesOf(call, call.query['gradeId'] ?? '').map(({ id, name }) => ({
        className: name,
        members: members.filter(({ classId }) => classId === id),
      }));
    }
    return world.departments
      .filter(({ domain }) => domain === call.school.id)
      .map(({ id, name }) => ({
        organizationName: name,
        members: members.filter(({ departmentId }) => departmentId === id),
      }));
  };

  // A rule is listed only when at least one of its points is already due on that date.
  attendance.get('/v1/appapi/attendancesummary/distinct/date', ({ member, query: { date = '' } }) => {
    check(member.userType === 'STAFF');
    return rules
      .filter((rule) => pointsOn(date, rule).length)
      .map(({ id, name, userType }) => ({ attendanceRuleId: id, attendanceRuleName: name, userType }));
  });
  attendance.get('/v1/appapi/attendancesummary/distinct/date/grade', (call) => {
    requireFields(call.query, 'date', 'ruleId');
    // Only the pupils' rule has grades, so another rule id gives an empty list. Classes of the
    // same grade repeat its name, which the set below removes: three classes in two grades give
    // two entries.
    const grades = call.query['ruleId'] === PUPILS_RULE.id ? classesOf(call, '').map(({ grade }) => grade) : [];
    return [...new Set(grades)].map((grade) => ({ gradeId: grade, gradeName: grade }));
  });
  attendance.get('/v1/appapi/attendancesummary/:id/detail', (call) => {
    const { date = '', planItemId } = call.query;
    requireFields(call.query, 'date', 'type', 'gradeId');
    check(call.member.userType === 'STAFF');
    const rule = rules.find(({ id }) => id === call.params.id);
    if (!rule) throw refuse(1001, '考勤规则不存在');
    const groups = groupsOf(call, rule);
    const points = pointsOn(date, rule);
    // With a `planItemId`, the answer has one row per class or department. If the point is unknown
    // or not yet due, `point` is undefined, the spread adds nothing, and the rows hold just the
    // names.
    if (planItemId) {
      const point = points.find(({ id }) => id === planItemId);
      return groups.map(({ members, ...names }) => ({ ...names, ...(point && numbersOf(members, date, point)) }));
    }
    // Without a `planItemId`, the answer has one row per due point, counted over the members of
    // all groups together. Members who belong to none of the selected groups are therefore not
    // part of `allNum`.
    const everybody = groups.flatMap(({ members }) => members);
    return points.map((point) => ({
      id: `${point.id}.${date}`,
      planItemId: point.id,
      planItemName: point.name,
      planItemTime: point.time,
      sort: point.sort,
      userType: rule.userType,
      ...numbersOf(everybody, date, point),
    }));
  });

  // Collects one person's month for both month handlers. `state` narrows the two lists but not the
  // counts or the number of days, so the totals stay the same whichever status is selected.
  const monthOf = (person: Member, month = '', state = '') => {
    const period = periodOf(month);
    // Must come before the period is used: a month text that yields no end is refused here.
    if (!period.end) throw refuse(1001, '请选择月份');
    const punches = punchesOf(world, [person], period);
    const leaves = leavesOf(world, [person], period);
    // The set below counts each day once, even if it has several punches or both a punch and a
    // leave. A leave adds only the day on which it starts: punches on the 3rd and 4th and a leave
    // from the 4th to the 6th make two days.
    const days = [...punches.map(({ day }) => day), ...leaves.map(({ start }) => dayText(start))];
    const isWanted = (status: number) => !state || status === Number(state);
    return {
      counts: countsOf(punches, leaves),
      days: new Set(days).size,
      records: punches.filter(({ status }) => isWanted(status)).map((punch) => punchRecord(world, punch)),
      leaves: isWanted(STATUS.leave) ? leaves.map((leave) => leaveRecord(world, leave)) : [],
    };
  };
  attendance.get('/v1/appapi/attendancerecord/getOneAttendanceRecord', ({ member, query }) => {
    const person = world.member(query['personId'] ?? '');
    const bindType = person?.userType === 'STUDENT' ? '0' : '1';
    // An unknown person has no domain and so fails the first comparison, with the same answer as a
    // person of another school. The second one demands "0" for pupils and "1" for everyone else.
    if (person?.domain !== member.domain || query['bindType'] !== bindType) throw refuse(1001, '人员不存在');
    check(world.hasPermission(member, 'personAtt:*'));
    const { counts, days, records, leaves } = monthOf(person, query['monthTimeParameter'], query['state']);
    const organizations = world.departments.filter(({ id }) => id === person.departmentId);
    return {
      ...counts,
      daysCount: days,
      attendanceRecordList: records,
      vacateInfoList: leaves,
      userInfo: { organizations },
    };
  });
  // The search runs over the member's own family, so finding the child is also the access check.
  // The id in the query is the child's id with "-record" appended; family ids without a member are
  // skipped.
  attendance.get('/v1/appapi/attendancerecord/getData', ({ member, query }) => {
    const child = member.family
      .flatMap((id) => world.member(id) ?? [])
      .find(({ id }) => `${id}-record` === query['id']);
    if (!child) throw refuse(1004, '您无权限访问');
    const { counts, days, records, leaves } = monthOf(child, query['attendanceDate'], query['attendanceStatus']);
    // Both names change in one step because `leaveCount` switches meaning: 2 missing punches and 1
    // leave arrive as `leaveCount` 2 and `vacateCount` 1 and leave as `absenceCount` 2 and
    // `leaveCount` 1. Taking both out of `others` keeps the old values from slipping into the
    // response.
    const { leaveCount: absenceCount, vacateCount: leaveCount, ...others } = counts;
    return {
      ...others,
      absenceCount,
      leaveCount,
      attendanceTotal: days,
      attendanceRecordList: records,
      studentVacateInfoList: leaves,
    };
  });

  attendance.get('/v1/appapi/attendancerecord/app/:id', ({ member, params }) => {
    const punch = findPunch(world, params.id);
    if (!punch) throw refuse(1001, '考勤记录不存在');
    const { id, name, avatar, domain, classId, departmentId } = punch.member;
    // Staff may open the punches of everyone in their school, other members only their own and
    // those of their family.
    check(domain === member.domain && (member.userType === 'STAFF' || [member.id, ...member.family].includes(id)));
    // Stays undefined for a person without a class, and the grade and class names in the response
    // are then undefined too.
    const schoolClass = world.classes.find((one) => one.id === classId);
    return {
      user: {
        name,
        photo: avatar,
        grade: { name: schoolClass?.grade },
        classRoom: { name: schoolClass && nameInGrade(schoolClass) },
        organizations: world.departments.filter((one) => one.id === departmentId),
      },
      attendanceRecord: punchRecord(world, punch),
    };
  });

  // sample notifications about each child's last arrival before today
  const lastTwoWeeks = { start: midnight(Date.now(), -14), end: midnight(Date.now()) };
  // Runs once, at registration. Each parent of a child gets a separate notification, and a parent
  // with several children gets one for each child who has an arrival.
  for (const parent of world.accounts.flatMap(({ members }) => members)) {
    for (const child of parent.userType === 'PATRIARCH' ? parent.family : []) {
      const pupil = world.member(child)!;
      // `find` takes the first match, so this is the latest arrival as long as `punchesOf` lists
      // the newest punches first.
      const punch = punchesOf(world, [pupil], lastTwoWeeks).find(
        ({ point, status }) => point.sort === 1 && hasPunched(status),
      );
      if (!punch) continue;
      const message = `${pupil.name}已于${punchRecord(world, punch).attendanceTime}到校`;
      // `recordId` is the punch id that the handler for single punches looks up, and `createTime`
      // is the time of the punch rather than the time of registration.
      world.notify([parent], { appBundleId: 'childAtt', recordId: punch.id, message, createTime: punch.time });
    }
  }
};
