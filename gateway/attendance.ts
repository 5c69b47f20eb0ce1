/*
 * Serves the attendance of a whole class or department over a day or month, and lets members
 * follow such groups. The group type in a request decides which permission is needed, where the
 * group is looked up and who counts as its member. The handlers for counts, punches and leaves all
 * pass through `selectionOf`, which checks the request and returns the arguments for the functions
 * that collect the data. The follows live in a variable of the feature and are gone after a
 * restart. Sample leaves of staff are added to the world's absences before the handlers are
 * registered.
 */
import { firstOfMonth, periodOf, schoolDays } from './calendar.ts';
import { countsOf, leaveRecord, leavesOf, punchRecord, punchesOf } from './punches.ts';
import { checkFields, refuse, requireFields, type Call, type Feature } from './router.ts';
import { nameInGrade, type Absence, type Member, type World } from './school.ts';

/** Creates two absences a month since September 2026. The staff of the primary school take turns. */
function staffLeave(world: World): Absence[] {
  // Staff without a department are left out.
  const staff = world.members.filter(({ domain, departmentId }) => domain === 'primary' && departmentId);
  const hour = 3_600_000;
  const leaves: Absence[] = [];
  // Months count from 0 in `Date`, so 8 is September. The current month is included, even if its
  // leaves are still ahead.
  for (let month = new Date(2026, 8).getTime(); month <= Date.now(); month = firstOfMonth(month, 1)) {
    const days = schoolDays({ start: month, end: firstOfMonth(month, 1) });
    // The third school day gets a leave from 7:00 and the tenth one from 13:00, both until 18:00.
    // In a month with fewer than ten school days, `days[9]` is undefined and that leave is skipped
    // below.
    for (const [day, from] of [[days[2], 7] as const, [days[9], 13] as const]) {
      // The number of leaves so far picks the next person: with three members of staff the indexes
      // run 0, 1, 2, 0. Without staff the index is NaN, `member` is undefined and no leave is
      // created.
      const member = staff[leaves.length % staff.length];
      if (!day || !member) continue;
      const start = day + from * hour;
      const id = `staff-leave-${leaves.length + 1}`;
      // The request is dated 20 hours before the leave starts, so a leave from 7:00 was asked for
      // at 11:00 on the day before.
      leaves.push({ id, memberId: member.id, start, end: day + 18 * hour, createTime: start - 20 * hour });
    }
  }
  return leaves;
}

/** "0": classes, "1": departments. */
type GroupType = '0' | '1';
/**
 * Each group type has its own permission, so a member may be allowed to see classes but not
 * departments.
 */
const RIGHTS: Record<GroupType, string> = { '0': 'studentAtt:*', '1': 'staffAtt:*' };

interface Follow {
  id: string;
  userId: string;
  bindId: string;
  bindType: GroupType;
}

/** The attendance of classes and departments, which members can follow. */
export const attendance: Feature = ({ attendance }, world) => {
  world.absences.push(...staffLeave(world));

  const groupsOf = (type: GroupType): { id: string; domain: string; name: string; grade?: string }[] =>
    type === '0' ? world.classes : world.departments;
  // A class has only its pupils as members. Other members who carry the same `classId` are not
  // counted.
  const membersOf = (type: GroupType, id: string) =>
    world.members.filter((member) =>
      type === '0' ? member.classId === id && member.userType === 'STUDENT' : member.departmentId === id,
    );
  const checkPermission = (member: Member, type: GroupType) => {
    if (!world.hasPermission(member, RIGHTS[type])) throw refuse(1004, '您没有对应操作权限');
  };

  // at first, head teachers follow their own class
  let follows = world.classes.flatMap(({ id, headTeacherId }, index): Follow[] =>
    headTeacherId ? [{ id: `follow-${index}`, userId: headTeacherId, bindId: id, bindType: '0' }] : [],
  );
  // Grows with every new follow and doesn't shrink on removal, so an id isn't given out twice. The
  // prefix "follow-new-" also keeps new ids apart from the initial ones.
  let number = follows.length;

  attendance.get('/v1/appapi/attendancefollow/getClassOrOrganization', ({ member, query }) => {
    const type = query['type'] as GroupType;
    checkPermission(member, type);
    const groups = groupsOf(type).filter(({ domain }) => domain === member.domain);
    return {
      list: groups.map(({ id, name, grade }) =>
        grade ? { id, name: nameInGrade({ name, grade }), grade: { name: grade } } : { id, name },
      ),
      followList: follows.filter(({ userId, bindType }) => userId === member.id && bindType === type),
      count: Object.fromEntries(groups.map(({ id }) => [id, membersOf(type, id).length])),
    };
  });
  attendance.post('/v1/appapi/attendancefollow', ({ member, body }) => {
    const { userId, bindId, bindType } = body as Follow;
    checkPermission(member, bindType);
    const group = groupsOf(bindType).find(({ id, domain }) => id === bindId && domain === member.domain);
    // Members can create follows only for themselves and only for groups of their own school. All
    // other cases get the same answer.
    if (!group || userId !== member.id) throw refuse(1001, '关注的对象不存在');
    // Following the same group again returns the existing entry instead of adding a duplicate.
    const existing = follows.find((follow) => follow.userId === userId && follow.bindId === bindId);
    if (existing) return existing;
    const follow = { id: `follow-new-${++number}`, userId, bindId, bindType };
    follows.push(follow);
    return follow;
  });
  attendance.del('/v1/appapi/attendancefollow/:id', ({ member, params }) => {
    // Drops an entry only if both the id and the owner match. An unchanged length therefore means
    // that the id is unknown or belongs to someone else, and both are refused alike.
    const remaining = follows.filter(({ id, userId }) => id !== params.id || userId !== member.id);
    if (remaining.length === follows.length) throw refuse(1001, '该关注不存在');
    follows = remaining;
  });

  // Returns a tuple in the parameter order of `punchesOf` and `leavesOf`, so callers can spread
  // it. `as const` keeps the tuple type that the spread needs.
  const selectionOf = ({ member, query }: Call) => {
    const type = query['bindType'] as GroupType;
    requireFields(query, 'bindType');
    checkPermission(member, type);
    const group = groupsOf(type).find(({ id, domain }) => id === query['orgId'] && domain === member.domain);
    // A day takes precedence over a month if the query has both. A text without a valid period is
    // refused together with an unknown group.
    const period = periodOf(query['dayTimeParameter'] ?? query['monthTimeParameter'] ?? '');
    if (!group || !period.end) throw refuse(1001, '请选择班级或部门，以及日期');
    return [world, membersOf(type, group.id), period] as const;
  };
  const counts = (call: Call) => countsOf(punchesOf(...selectionOf(call)), leavesOf(...selectionOf(call)));
  // The state arrives as text and is compared as a number. Without a state, `Number` gives NaN,
  // which equals no status, so the list is empty.
  const punches = (call: Call) => ({
    attendanceRecordList: punchesOf(...selectionOf(call))
      .filter(({ status }) => status === Number(call.query['state']))
      .map((punch) => punchRecord(world, punch)),
  });
  const leaves = (call: Call) => {
    checkFields(call.query, { state: 6 });
    return { attendanceRecordList: leavesOf(...selectionOf(call)).map((leave) => leaveRecord(world, leave)) };
  };
  // Both spellings of each path share one handler, because `bindType` in the query, not the path,
  // tells classes from departments.
  for (const staff of ['', 'Staff']) {
    attendance.get(`/v1/appapi/attendancerecord/get${staff}AttendanceRecord`, counts);
    attendance.get(`/v1/appapi/attendancerecord/find${staff}AttendanceRecordByState`, punches);
    attendance.get(`/v1/appapi/attendancerecord/get${staff}VacateRecord`, leaves);
  }
};
