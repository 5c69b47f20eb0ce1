/*
 * Keeps reports with their steps, comments and likes in memory and moves each report through its
 * states. A new report waits for a dispatcher, then for the members in charge, and ends as
 * completed or withdrawn; it can also be returned to the start. Handlers first find the report,
 * which checks access, then check state and permission, and finally hand over to `takeStep` or
 * `replace`, which store the change and notify the members concerned. At the end of the
 * registration, sample reports go through the same functions, so they obey the same rules as
 * requests.
 */
import { workbook } from './documents.ts';
import { paged } from './query.ts';
import { download, fieldsOf, refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { BULLYING } from './sample-bullying.ts';
import type { Member } from './school.ts';
import { contentTypeOf } from './static.ts';

/*
 * Reports of bullying. A change replaces the whole report: fields that the request leaves out are lost. `defuseId` (the
 * members in charge) and `helperId` are member ids joined by ",". Times are epoch seconds.
 */

const STATES: Record<string, string> = {
  CREATED: '待分派',
  ASSIGNED: '待化解',
  PROCESSING: '待化解',
  COMPLETED: '已化解',
  CANCELED: '已撤销',
};
const SOURCES: Record<string, string> = { APP: 'app上报', WEB: '扫码上报' };
/**
 * Maps the result that a member in charge reports to the next state. RETURN leads back to CREATED,
 * from where the report can be changed, withdrawn or dispatched again.
 */
const OUTCOMES: Record<string, string> = { DEFUSE: 'COMPLETED', UNDEFUSE: 'PROCESSING', RETURN: 'CREATED' };
const REPORTS = '/v1/app/bullyReport';
const COMMENTS = '/v1/app/bullyComment';

const seconds = (time = Date.now()) => Math.floor(time / 1000);
/**
 * Splits the list to compare whole ids. A plain substring search would also find "a-1" in "a-10".
 */
const includesId = (ids: string | null | undefined, id: string) => !!ids && ids.split(',').includes(id);

export const bullying: Feature = ({ campus }, world) => {
  // Changes put a new object under the same id instead of editing the stored one. Reports aren't
  // removed, so the size plus one gives a free number for the next report.
  const reports = new Map<string, Json>();
  // The steps of all reports in the order in which they were taken. A report itself holds only its
  // latest step, in `proccess`.
  const steps: Json[] = [];
  const comments: Json[] = [];
  /** The ids of members, by the id of the report or comment that they like. */
  const fans = new Map<string, Set<string>>();

  // One of the given actions is enough.
  const may = (member: Member, ...actions: string[]) =>
    actions.some((action) => world.hasPermission(member, `bullying:${action}`));
  const isManager = (member: Member) => may(member, 'dispatch', 'dealwith');
  const check = (allowed: boolean) => {
    if (!allowed) throw refuse(1004, '您没有对应操作权限');
  };
  const likes = (id: string, member: Member) => ({
    isLike: !!fans.get(id)?.has(member.id),
    likeCount: fans.get(id)?.size ?? 0,
  });
  // Only the sign of `count` matters: a positive number adds the member, zero or less takes the
  // member out. Repeating a like changes nothing, and the count shown is the size of the set, not
  // a number from a request.
  const like = (id: string, member: Member, count: number) => {
    // `Map.set` returns the map, so the chained `get` yields the new set and `own` is defined in
    // both cases.
    const own = fans.get(id) ?? fans.set(id, new Set()).get(id)!;
    if (count > 0) own.add(member.id);
    else own.delete(member.id);
  };

  // Tells whether a member has to act next. A new report waits for those who may dispatch, a
  // dispatched one for the members in charge, and a completed or withdrawn one for nobody. A new
  // report has no step yet, hence the optional access.
  const waitsFor = ({ domain, state, proccess }: Json, member: Member) =>
    domain === member.domain &&
    (state === 'CREATED'
      ? may(member, 'dispatch')
      : ['ASSIGNED', 'PROCESSING'].includes(state) && includesId(proccess?.defuseId, member.id));

  /** Refuses members who neither filed the report nor may dispatch or handle reports. */
  const find = (id: string, { member }: Call): Json => {
    const report = reports.get(id);
    if (!report) throw refuse(404, '该上报不存在或已被删除');
    check(report.domain === member.domain && (isManager(member) || report.createBy === member.id));
    return report;
  };
  // The likes are spread last, so the current values win over older ones that may have come back
  // in the body of a change.
  const toJson = (report: Json, member: Member) => ({ ...report, ...likes(report.id, member) });

  // Picks the recipients from the state that the report has now, so it must be called after the
  // change. The member who made the change gets no message. `time` is in seconds and becomes
  // milliseconds for the notification.
  const notifyConcerned = (report: Json, by: Member, time: number) => {
    const { id, domain, state, description, createBy, proccess } = report;
    // Both conditions are needed to tell a returned report from a new one, as both are in the
    // state CREATED. When the reporter changes a returned report, its step is cleared and the
    // reporter isn't told of a return again.
    const isReturned = proccess?.processState === 'RETURN' && state === 'CREATED';
    const notify = (message: string, concerns: (member: Member) => boolean) =>
      world.notify(
        world.members.filter((member) => member.domain === domain && member.id !== by.id && concerns(member)),
        { message: `${message}：${description}`, appBundleId: 'bullying', recordId: id, createTime: time * 1000 },
      );
    // An unfinished attempt and a withdrawal cause no notifications.
    if (state === 'PROCESSING' || state === 'CANCELED') return;
    // Reaches those who must act and, for a dispatched report, the helpers too, whom `waitsFor`
    // doesn't cover.
    if (state !== 'COMPLETED') {
      notify(
        `有一条欺凌上报${STATES[state]}`,
        (member) => waitsFor(report, member) || (state === 'ASSIGNED' && includesId(proccess.helperId, member.id)),
      );
    }
    // A returned report passes both conditions: dispatchers learn that it waits for them, and the
    // reporter learns that it came back.
    if (isReturned || state === 'COMPLETED') {
      notify(`您的欺凌上报${isReturned ? '被退回' : '已化解'}`, ({ id: member }) => member === createBy);
    }
  };

  // Requests use the default time and number. The samples pass their own, because they lie in the
  // past and are created in reverse order.
  const create = (body: Json, by: Member, time = seconds(), number = reports.size + 1) => {
    const { description, regionId } = body;
    const area = regionId && world.area(regionId);
    if (!description?.trim()) throw refuse(400, '请填写欺凌描述');
    // The area is optional, but a given one must belong to the reporter's school. An unknown id
    // has no area and so no domain, which fails the same comparison.
    if (regionId && area?.domain !== by.domain) throw refuse(400, '请选择本校区域');
    const id = `bullying-${number}`;
    // The body comes first, so the values below replace fields of the same name that the request
    // sent, such as the state or the school.
    const report = {
      ...body,
      id,
      state: 'CREATED',
      domain: by.domain,
      schoolName: world.school(by.domain).name,
      regionName: area?.name ?? null,
      createBy: by.id,
      updateBy: by.name,
      createTime: time,
      checkView: false,
      proccess: null,
      // the app doesn't use these three fields, but sends them back with each change
      updateTime: null,
      serialNo: `QL${time}${number}`,
      anonymous: false,
    };
    reports.set(id, report);
    notifyConcerned(report, by, time);
  };
  /** Replaces a report, but keeps the fields that requests may not change. */
  const replace = (body: Json, by: Member, change: Json = {}, time = seconds()) => {
    // The report must exist, as callers have checked through `find`. Later spreads win: the kept
    // fields replace those of the body, and `change` replaces both. `updateBy` is kept as well, so
    // it goes on naming the reporter, as the export needs.
    const { id, domain, schoolName, createBy, updateBy, createTime } = reports.get(body.id);
    // Derived again from the area, because the body may have moved the report to another one.
    const regionName = world.area(body.regionId)?.name ?? null;
    const report = { ...body, id, domain, schoolName, createBy, updateBy, createTime, regionName, ...change };
    reports.set(id, report);
    notifyConcerned(report, by, time);
  };
  // Records a step and moves the report to `state`. The caller must have checked state and
  // permission before, since this function checks only the shape of the body.
  const takeStep = (body: Json, by: Member, state: string, time = seconds()) => {
    const { id, proccess } = body;
    requireFields(body, ...fieldsOf(reports.get(id)));
    // The client sends the new state in two places and the report's id inside the step. All three
    // must agree with what the handler is about to do, or nothing is stored.
    const isComplete = body.state === state && proccess.recordState === state && proccess.reportId === id;
    if (!isComplete) throw refuse(400, '处理步骤有误');
    const step = { ...proccess, createTime: time };
    // The history gets the step with an id of its own, while the report gets the same step without
    // one. The time is the server's, as it follows the spread of the body's step.
    steps.push({ ...step, id: `bullying-step-${steps.length + 1}` });
    replace(body, by, { proccess: step }, time);
  };
  // Refuses a request that was made from an outdated view of the report, and names the state that
  // the report has now.
  const checkState = ({ state }: Json, ...states: string[]) => {
    if (!states.includes(state)) throw refuse(409, `该上报${STATES[state]}，请刷新后重试`);
  };

  campus.post(REPORTS, ({ member, body }) => {
    check(may(member, 'create'));
    requireFields(body, 'state', 'reportSource', 'regionId', 'images', 'voidUrl', 'voidTime', 'mobile');
    create(body, member);
  });
  campus.put(REPORTS, (call) => {
    const { member, body } = call;
    const report = find(body.id, call);
    checkState(report, 'CREATED');
    check(report.createBy === member.id);
    if (!body.description?.trim()) throw refuse(400, '请填写欺凌描述');
    // A returned report still holds its last step. The step is set to null before the needed
    // fields are taken, as the replacement below drops it anyway.
    requireFields(body, ...fieldsOf({ ...report, proccess: null }));
    replace(body, member, { state: 'CREATED', proccess: null });
  });
  campus.put(`${REPORTS}/reback`, (call) => {
    const { member, body } = call;
    const report = find(body.id, call);
    checkState(report, 'CREATED');
    // Dispatchers may withdraw each new report of their school. Reporters may withdraw only their
    // own, and only until a dispatcher has opened it.
    check(may(member, 'reback') && (may(member, 'dispatch') || (report.createBy === member.id && !report.checkView)));
    takeStep(body, member, 'CANCELED');
  });
  campus.put(`${REPORTS}/dispatch`, (call) => {
    const { member, body } = call;
    checkState(find(body.id, call), 'CREATED');
    check(may(member, 'dispatch'));
    const { defuseId, helperId, description, defuseEndTime } = body.proccess ?? {};
    // Written as a negated comparison so that a missing time is refused too: `undefined > 0` is
    // false.
    if (!defuseId || !description || !(defuseEndTime > 0)) throw refuse(400, '请把信息填写完整');
    // Joins both lists of ids. An empty `helperId` adds nothing: "a,b" and "" give two persons.
    const persons = [defuseId, helperId].flatMap((ids) => (ids ? ids.split(',') : []));
    // An id without a member has no domain and is refused like a member of another school.
    if (persons.some((id) => world.member(id)?.domain !== member.domain)) throw refuse(400, '只能选择本校人员');
    requireFields(body.proccess, 'processState', 'helperId', 'policeId');
    takeStep(body, member, 'ASSIGNED');
  });
  campus.put(`${REPORTS}/dealwith`, (call) => {
    const { member, body } = call;
    const report = find(body.id, call);
    // PROCESSING is allowed as well, so the members in charge can report again after an attempt
    // without success.
    checkState(report, 'ASSIGNED', 'PROCESSING');
    // Uses the stored step, not the one in the body, which the sender could fill with their own
    // id.
    check(includesId(report.proccess.defuseId, member.id));
    const outcome = body.proccess?.processState;
    // A plain lookup would also find inherited names such as "toString". `Object.hasOwn` gives
    // false for these and for unknown results, and the next line refuses both.
    const state = Object.hasOwn(OUTCOMES, outcome) && OUTCOMES[outcome];
    if (!state) throw refuse(400, '请选择处理状态');
    // This step becomes the report's current one, and the next result is checked against its
    // `defuseId`. Without that field, nobody would be in charge any more.
    requireFields(body.proccess, 'defuseId', 'description', 'images');
    takeStep(body, member, state);
  });

  const matches = (report: Json, query: Record<string, string>) => {
    const { description, startTime, endTime, regionId, reportSource, createBy } = query;
    // Adds eight hours before taking the date in UTC, which gives the day in China whatever the
    // server's time zone is. A report filed at 18:00 UTC counts for the next day, as 18 + 8 is 26.
    // The days are compared as text, and both the first and the last day are included.
    const day = new Date((report.createTime + 8 * 3600) * 1000).toISOString().slice(0, 10);
    return (
      (!description || report.description.includes(description)) &&
      (!startTime || day >= startTime) &&
      (!endTime || day <= endTime) &&
      (!regionId || report.regionId === regionId) &&
      (!reportSource || report.reportSource === reportSource) &&
      (!createBy || report.createBy === createBy)
    );
  };
  // Sorts a copy of the values. Reports of the same second stay in the order in which they were
  // first stored.
  const newestFirst = () => [...reports.values()].sort((a, b) => b.createTime - a.createTime);
  campus.get(`${REPORTS}/appPage`, ({ account, member, query: sent }) => {
    // the scan of an area asks for page 0, which here is the same as page 1
    const isScan = sent['page'] === '0';
    const query = isScan ? { ...sent, page: '1' } : sent;
    const { state, defuseId, createBy, isUpcoming } = query;
    if (isUpcoming === 'true') {
      // The list of to-dos needs no right to read, but members may ask only for new reports or for
      // those assigned to themselves.
      check(state === 'CREATED' || (state === 'ASSIGNED' && defuseId === member.id));
      // the to-dos from all the user's schools
      const open = state === 'CREATED' ? ['CREATED'] : ['ASSIGNED', 'PROCESSING'];
      // Asking for ASSIGNED also brings the reports in PROCESSING, since the same members still
      // have to act on them.
      const waiting = newestFirst().filter(
        (report) => open.includes(report.state) && account.members.some((one) => waitsFor(report, one)),
      );
      return paged(waiting, query);
    }
    // all members may scan
    check(may(member, 'read') && (isManager(member) || createBy === member.id || isScan));
    // Members who aren't managers get only their own reports, even in a scan. Passing the check
    // above therefore doesn't open the reports of others.
    const found = newestFirst().filter(
      (report) =>
        report.domain === member.domain &&
        (isManager(member) || report.createBy === member.id) &&
        (!state || report.state === state) &&
        (!defuseId || includesId(report.proccess?.defuseId, defuseId)) &&
        matches(report, query),
    );
    const result = paged(found, query);
    return { ...result, records: result.records.map((report) => toJson(report, member)) };
  });
  campus.get(`${REPORTS}/getCountByUpcoming`, ({ account }) => {
    // Counts for all memberships of the account, so a user with roles in two schools gets one sum.
    const waiting = newestFirst().filter((report) => account.members.some((member) => waitsFor(report, member)));
    // The remaining reports are in ASSIGNED or PROCESSING, as `waitsFor` accepts no other states.
    // With 5 waiting reports, 2 of them new, the subtraction below gives 3.
    const dispatchCount = waiting.filter(({ state }) => state === 'CREATED').length;
    // The newest waiting report supplies the message and the status. Both are null when nothing
    // waits.
    const { description: message = null, state: status = null } = waiting[0] ?? {};
    return { dispatchCount, resolveCount: waiting.length - dispatchCount, message, status };
  });
  campus.get(`${REPORTS}/exportExcel`, ({ member, query }) => {
    check(may(member, 'export'));
    requireFields(query, 'startTime', 'endTime', 'regionId', 'reportSource');
    const rows = newestFirst().filter((report) => report.domain === member.domain && matches(report, query));
    const time = (value: number) => new Date(value * 1000).toLocaleString('zh-CN', { timeZone: 'Asia/Shanghai' });
    // The order of the cells must match the order of the titles below. The reporter's name comes
    // from `updateBy`.
    const table = rows.map(({ description, regionName, updateBy, mobile, createTime, reportSource, state }) => [
      ...[description, regionName, updateBy, mobile, time(createTime), SOURCES[reportSource], STATES[state]],
    ]);
    const titles = ['欺凌描述', '区域', '上报人', '联系方式', '上报时间', '上报来源', '状态'];
    const name = '欺凌上报记录.xlsx';
    return download(workbook([titles, ...table]), contentTypeOf(name), name);
  });
  campus.get(`${REPORTS}/updateCheck/:id`, (call) => {
    const report = find(call.params.id, call);
    check(may(call.member, 'dispatch'));
    // Bypasses `replace`, so opening a report notifies nobody. From now on the reporter can't
    // withdraw it.
    reports.set(report.id, { ...report, checkView: true });
  });
  campus.post(`${REPORTS}/updateLikeCount`, (call) => {
    const { id, likeCount } = call.body;
    // Called for its checks only: it throws if the report is unknown or closed to the member.
    find(id, call);
    requireFields(call.body, 'likeCount');
    like(id, call.member, likeCount);
  });
  campus.get(`${REPORTS}/:id`, (call) => toJson(find(call.params.id, call), call.member));
  campus.get('/v1/app/bullyReportProccess/getByReportId/:id', (call) => {
    const { id } = find(call.params.id, call);
    const proccessList = steps.filter(({ reportId }) => reportId === id);
    // Gathers the ids from both fields of each step, which may be missing or hold several. The set
    // removes repeated ids, and those without a member are dropped below.
    const named = proccessList.flatMap(({ defuseId, helperId }) => `${defuseId ?? ''},${helperId ?? ''}`.split(','));
    const staffList = [...new Set(named)].flatMap((one) => {
      const member = world.member(one);
      return member ? [{ id: one, name: member.name, phone: member.phone }] : [];
    });
    return { proccessList, staffList };
  });

  // Returns the new id, which a reply needs as its `parentId`. A comment without a parent stores
  // null.
  const comment = ({ reportId, parentId, content }: Json, { id: createBy, name }: Member, time = seconds()) => {
    const id = `bullying-comment-${comments.length + 1}`;
    comments.push({ id, reportId, parentId: parentId ?? null, content, createBy, updateBy: name, createTime: time });
    return id;
  };
  campus.post(COMMENTS, (call) => {
    const { reportId, content } = call.body;
    // Only those who may see the report may comment on it.
    find(reportId, call);
    if (!content?.trim()) throw refuse(400, '请输入评论内容');
    comment(call.body, call.member);
  });
  campus.get(`${COMMENTS}/page`, (call) => {
    const { id } = find(call.query['reportId']!, call);
    const own = comments.filter(({ reportId }) => reportId === id);
    return own.map((one) => ({ ...one, ...likes(one.id, call.member) }));
  });
  campus.post(`${COMMENTS}/updateLikeCount`, ({ body, member }) => {
    requireFields(body, 'id', 'likeCount');
    like(body.id, member, body.likeCount);
  });

  // creates the sample reports and takes their steps
  BULLYING.toReversed().forEach(([domain, hoursAgo, stepsTaken, reporter, place, description, more = {}], index) => {
    // The samples are created from last to first but numbered by their place in the list: the
    // first one becomes "bullying-1" although it is created last.
    const number = BULLYING.length - index;
    const person = (key: string) => world.member(`${domain}-${key}`)!;
    // Spreads the steps evenly between filing and now. A report from 12 hours ago with two steps
    // is filed at 12, dispatched at 8 and handled at 4 hours before now. The added 1 in the
    // divisor keeps the last step in the past.
    const time = (step: number) => seconds(Date.now() - hoursAgo * 3_600_000 * (1 - step / (stepsTaken.length + 1)));
    const by = person(reporter);
    const body = {
      description,
      regionId: world.areas.find((area) => area.domain === domain && area.name === place)?.id,
      images: (more.photos ?? []).map((caption) => world.photo(caption)).join(','),
      voidUrl: more.voice ? `${world.url}/storage/voice.wav` : null,
      voidTime: more.voice ? '03' : '',
      reportSource: 'APP',
      mobile: by.phone,
    };
    create(body, by, time(0), number);
    // Must match the id that `create` builds from the same number.
    const id = `bullying-${number}`;
    stepsTaken.forEach((processState, step) => {
      // Results are looked up first. The two other steps have no entry there and lead to ASSIGNED
      // or CANCELED.
      const state = OUTCOMES[processState] ?? (processState === 'ASSIGN' ? 'ASSIGNED' : 'CANCELED');
      const defuseId = person('principal').id;
      // Sets the deadline three days after the step itself.
      const order = { helperId: '', policeId: '', defuseEndTime: time(step + 1) + 3 * 24 * 3600 };
      const proccess = {
        reportId: id,
        recordState: state,
        ...(processState === 'CANCEL' ? { description } : { processState, defuseId, description: more.notes?.[step] }),
        ...(processState === 'ASSIGN' && order),
      };
      // The reporter withdraws, the dispatcher assigns, and the principal, who is also the member
      // in charge, reports the results.
      const actor = { CANCEL: by, ASSIGN: person('dispatcher') }[processState as string] ?? person('principal');
      // Read again for each step, because the previous one replaced the report. Starting from the
      // stored report gives `takeStep` all the fields that it demands. A report counts as seen
      // unless the reporter withdraws it.
      const viewed = { ...reports.get(id), checkView: processState !== 'CANCEL' };
      takeStep({ ...viewed, state, proccess }, actor, state, time(step + 1));
    });
  });
  // The id is kept so that the second comment can answer this one.
  const question = comment(
    { reportId: 'bullying-2', content: '两个孩子的家长今天都联系上了，明天上午来校' },
    world.member('primary-dispatcher')!,
  );
  comment(
    { reportId: 'bullying-2', parentId: question, content: '好的，我九点在校长室等' },
    world.member('primary-principal')!,
  );
  like('bullying-2', world.member('primary-principal')!, 1);
};
