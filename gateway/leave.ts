/*
 * Keeps pupils' leave in memory and moves it through its states for parents and head teachers.
 * `submit` creates or replaces leave, `update` checks a later decision, and both end in
 * `changeState`, which records the step, brings `world.absences` in line and sends the
 * notification. The sample leave takes the same path at set-up, so it obeys the same rules as
 * requests. The read routes pick from the `leaves` map and show the newest first.
 */
import { midnight } from './calendar.ts';
import { paged } from './query.ts';
import { pupilRecord } from './relations.ts';
import { fieldsOf, refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { DISEASES, LEAVES } from './sample-leave.ts';
import type { Member } from './school.ts';

type State = 'CREATED' | 'PASSED' | 'REFUSED' | 'RETURN';

/** A pupil's request for leave. Times are in epoch seconds. */
interface Leave {
  /**
   * Holds what the app sent, together with the fields that `submit` sets itself.
   */
  info: { id: string; domain: string; state: State; [field: string]: Json };
  pictures: string[];
  /**
   * Grows by one entry with each change of state, and is carried over when leave is replaced.
   */
  steps: { state: State; createBy: string; createTime: number; photo: string }[];
}

const STATE_TEXTS: Record<State, string> = {
  CREATED: '正在审批',
  PASSED: '已经通过',
  REFUSED: '已经拒绝',
  RETURN: '已经撤销',
};
const CHILD_FIELDS = ['name', 'studentNo', 'classId', 'className', 'gradeId', 'gradeIdName'];
const ROW_FIELDS = ['id', 'photo', 'name', 'createTime', 'vacateCategory', 'startTime', 'endTime', 'state'];
/**
 * Ids follow the position in `DISEASES`, starting at `disease-1`, so reordering that list changes
 * what a stored id refers to.
 */
const diseases = DISEASES.map((name, index) => ({ id: `disease-${index + 1}`, name }));
const kindOf = ({ info }: Leave) => (info['vacateCategory'] === 'sickLeave' ? '病假' : '事假');

/** Leave of pupils: parents request it, and the head teacher of the class grants or refuses it. */
export const leave: Feature = ({ attendance }, world) => {
  const leaves = new Map<string, Leave>();
  const seconds = (time = Date.now()) => Math.floor(time / 1000);

  const check = (allowed: boolean) => {
    if (!allowed) throw refuse(1004, '');
  };
  const find = (id: string): Leave => {
    const found = leaves.get(id);
    if (!found) throw refuse(1001, '该请假记录不存在');
    return found;
  };

  /** `world.absences` contains only granted leave. */
  const updateAbsence = ({ info }: Leave) => {
    // Removing the old entry first keeps one absence for each leave, and also ends the absence
    // when granted leave is taken back.
    const index = world.absences.findIndex(({ id }) => id === info.id);
    if (index >= 0) world.absences.splice(index, 1);
    if (info.state !== 'PASSED') return;
    // Absences are in milliseconds, while leave is in seconds.
    const [start, end, createTime] = ['startTime', 'endTime', 'createTime'].map((key) => info[key] * 1000) as [
      number,
      number,
      number,
    ];
    world.absences.push({ id: info.id, memberId: info['userId'], start, end, createTime });
  };

  /** Also notifies the head teacher of requests, and parents of decisions. */
  const changeState = (leave: Leave, state: State, by: Member, time = Date.now()) => {
    // Doesn't check whether `by` may make this change or whether the old state allows it; callers
    // must do so first.
    const { info } = leave;
    info.state = state;
    // a step shows the head teacher's photo, but RETURN shows the photo of the person who took the step
    const { avatar: photo } = (state !== 'RETURN' && world.member(info['ownerId'])) || by;
    leave.steps.push({ state, createBy: by.id, createTime: seconds(time), photo });
    updateAbsence(leave);
    // Parents who withdraw their own leave need no message. When the head teacher takes leave
    // back, the parent is still told.
    if (state === 'RETURN' && by.id === info['createBy']) return;
    const [appBundleId, to, message] =
      state === 'CREATED'
        ? ['leaveApro', info['ownerId'], `${info['name']}的家长提交了${kindOf(leave)}申请，请审批`]
        : ['leave', info['createBy'], `${info['name']}的${kindOf(leave)}申请${STATE_TEXTS[state]}`];
    const recipients = world.members.filter(({ id }) => id === to);
    world.notify(recipients, { message, appBundleId, recordId: info.id, createTime: time });
  };

  /** Creates leave, or replaces earlier leave that hasn't been granted. */
  const submit = (sent: Json, pictures: string[], member: Member, time = Date.now()): Leave => {
    const child = member.family.includes(sent.userId) && world.member(sent.userId);
    if (!child) throw refuse(1004, '');
    // The first test matters for a class without a head teacher: a missing `ownerId` would
    // otherwise equal the missing owner and pass.
    if (!sent.ownerId || sent.ownerId !== pupilRecord(world, child).owner?.userId)
      throw refuse(400, '审批人不是班主任');
    // The negated comparison also refuses missing times, because comparing undefined gives false.
    // Equal times are accepted.
    if (!(sent.startTime <= sent.endTime) || !sent.vacateCause) throw refuse(400, '请假信息不完整');
    const existing = sent.id ? find(sent.id) : undefined;
    if (existing) {
      check(existing.info['createBy'] === member.id);
      if (existing.info.state === 'PASSED') throw refuse(409, '该请假已经通过');
      // Withdraws the pending request before replacing it, so its steps read `CREATED`, `RETURN`,
      // `CREATED`. Refused or withdrawn leave needs no such step.
      if (existing.info.state === 'CREATED') changeState(existing, 'RETURN', member);
    }
    // Leave is replaced but never deleted from the map, so the size plus one is always an unused
    // number.
    const id = existing?.info.id ?? `leave-${leaves.size + 1}`;
    const serverFields = {
      id,
      domain: member.domain,
      createBy: member.id,
      createTime: seconds(time),
      photo: child.avatar,
    };
    const defaults = { remark: null, updateTime: null, vacateNumber: null };
    // The order of the spreads decides who wins: sent fields replace the defaults, and server
    // fields replace sent ones. A sent `state` doesn't last either, since `changeState` overwrites
    // it below.
    const leave = { info: { ...defaults, ...sent, ...serverFields }, pictures, steps: existing?.steps ?? [] };
    leaves.set(id, leave);
    changeState(leave, 'CREATED', member, time);
    return leave;
  };

  for (const { school, by, child, requestDay, firstDay, days = 1, disease, cause, picture, state, remark } of LEAVES) {
    const parent = world.member(`${school}-${by}`)!;
    // The class index counts from zero, but the ids of classes from one: `2/5` means pupil 5 of
    // class 3.
    const [classIndex, seat] = child.split('/');
    const pupil = pupilRecord(world, world.member(`${school}-class-${Number(classIndex) + 1}-pupil-${seat}`)!);
    const { id: userId, studentId: studentNo, owner, ...rest } = pupil;
    const hour = 3_600_000;
    const day = (offset: number) => midnight(Date.now(), offset);
    // Requests are made at 07:12, or now if that time is still to come today.
    const time = Math.min(day(requestDay) + 7.2 * hour, Date.now());
    // Leave runs from 08:00 on the first day to 16:30 on the last; with `days` 1, both are the
    // same day. A sample that breaks a rule of `submit` throws during set-up.
    const sample = submit(
      {
        userId,
        studentNo,
        ownerId: owner?.userId,
        name: rest.name,
        classId: rest.classId,
        className: rest.className,
        gradeId: rest.gradeId,
        gradeIdName: rest.gradeIdName,
        vacateCategory: disease ? 'sickLeave' : 'absenceLeave',
        disease: diseases.find(({ name }) => name === disease)?.id ?? '',
        vacateCause: cause,
        startTime: seconds(day(firstDay) + 8 * hour),
        endTime: seconds(day(firstDay + days - 1) + 16.5 * hour),
      },
      picture ? [world.photo(picture)] : [],
      parent,
      time,
    );
    // A sample without a state stays `CREATED` and waits for a decision.
    if (!state) continue;
    const teacher = world.member(owner!.userId)!;
    if (remark) sample.info['remark'] = remark;
    // `CANCELED` exists only in the samples: the teacher grants the leave after one hour and takes
    // it back after two. A sample `RETURN` is a parent's withdrawal of a pending request.
    if (state === 'CANCELED') changeState(sample, 'PASSED', teacher, time + hour);
    changeState(
      sample,
      state === 'CANCELED' ? 'RETURN' : state,
      state === 'RETURN' ? parent : teacher,
      time + 2 * hour,
    );
  }

  // Sorts a new array, but its items are the stored `info` objects themselves, so callers mustn't
  // change them.
  const newestFirst = (wanted: (info: Leave['info']) => boolean) =>
    [...leaves.values()]
      .map(({ info }) => info)
      .filter(wanted)
      .sort((a, b) => b['createTime'] - a['createTime']);
  const row = (info: Leave['info']) => Object.fromEntries(ROW_FIELDS.map((field) => [field, info[field]]));

  attendance.get('/v1/appapi/vacateDisease/getVacateDiseaseList', () => diseases);
  attendance.post('/v1/appapi/studentvacateInfo/save', ({ body, member }) => {
    requireFields(body.studentVacateInfo, ...CHILD_FIELDS, 'vacateCategory', 'disease', 'state', 'processState');
    requireFields(body.vacatePics, 'vacatePic');
    submit(
      body.studentVacateInfo,
      body.vacatePics.map(({ vacatePic }: Json) => vacatePic),
      member,
    );
  });
  attendance.get('/v1/appapi/studentvacateInfo/pageForState', ({ query, member }) => {
    check(query['creatorId'] === member.id);
    return paged(
      newestFirst(({ createBy, state }) => createBy === member.id && state === query['state']).map(row),
      query,
    );
  });

  const ownIds = ({ account }: Call) => account.members.map(({ id }) => id);
  attendance.get('/v1/appapi/studentvacateInfo/page', (call) => {
    const { query, member } = call;
    check(query['ownerId'] === member.id);
    // With `multiple`, the list covers all members of the account, although `ownerId` must still
    // name the current one.
    const owners = query['searchType'] === 'multiple' ? ownIds(call) : [member.id];
    const waiting = newestFirst(({ ownerId, state }) => owners.includes(ownerId) && state === query['state']);
    // `ownerId` tells the app in which of the user's schools to show the leave
    return paged(
      waiting.map((info) => ({ ...row(info), ownerId: info['ownerId'] })),
      query,
    );
  });
  attendance.get('/v1/appapi/studentvacateInfo/backlog', (call) => {
    const open = newestFirst(({ ownerId, state }) => ownIds(call).includes(ownerId) && state === 'CREATED');
    // The first item is the newest. Without open leave it is undefined, and both texts become
    // empty.
    const [last] = open;
    return { totalNum: open.length, totalState: last ? '待审批' : '', totalMessage: last?.['vacateCause'] ?? '' };
  });

  // Must stay behind the fixed paths such as `page` and `backlog`, which `:id` would match too.
  attendance.get('/v1/appapi/studentvacateInfo/:id', ({ params, member }) => {
    const { info, pictures, steps } = find(params.id);
    const concerned = [info['createBy'], info['ownerId']].includes(member.id) || world.hasPermission(member, '*:*');
    // Even a member with the permission `*:*` sees leave of the member's own school only.
    check(info.domain === member.domain && concerned);
    const owner = world.member(info['ownerId']);
    return {
      vacateInfo: info,
      picList: pictures.map((vacatePic, index) => ({ id: `${info.id}-picture-${index + 1}`, vacatePic })),
      processList: steps,
      userList: [...new Set(steps.map(({ createBy }) => createBy))].flatMap((id) => {
        // Ids that no longer lead to a named member are left out of the list.
        const { name } = world.member(id) ?? {};
        return name ? [{ id, name }] : [];
      }),
      disease: diseases.find(({ id }) => id === info['disease']) ?? null,
      owner: owner ? [{ id: owner.id, name: owner.name }] : [],
    };
  });

  const update = (
    { body, member }: Call,
    from: State,
    personField: 'createBy' | 'ownerId',
    allowed: readonly State[],
  ) => {
    const leave = find(body.id);
    check(leave.info[personField] === member.id);
    if (!allowed.includes(body.state) || body.processState !== body.state) throw refuse(400, '审批状态不正确');
    // Stops a second decision: granting leave that was already refused gives 409 with the current
    // state in the message.
    if (leave.info.state !== from) throw refuse(409, `该请假${STATE_TEXTS[leave.info.state]}`);
    requireFields(body, 'remark', ...fieldsOf(leave.info));
    // Only the head teacher's remark is stored; a parent's withdrawal leaves the earlier one in
    // place.
    if (personField === 'ownerId') leave.info['remark'] = body.remark;
    changeState(leave, body.state, member);
  };
  attendance.put('/v1/appapi/studentvacateInfo/updateState', (call) => update(call, 'CREATED', 'createBy', ['RETURN']));
  attendance.put('/v1/appapi/studentvacateInfo/leaveProUpdateState', (call) => {
    check(world.hasPermission(call.member, 'leaveApro:audit'));
    update(call, 'CREATED', 'ownerId', ['PASSED', 'REFUSED']);
  });
  attendance.put('/v1/appapi/studentvacateInfo/leaveProCancel', (call) => {
    check(world.hasPermission(call.member, 'leaveApro:cancel'));
    if (!call.body.remark) throw refuse(400, '请填写撤销原因');
    // Applies to granted leave only, and ends the absence through `changeState`.
    update(call, 'PASSED', 'ownerId', ['RETURN']);
  });
};
