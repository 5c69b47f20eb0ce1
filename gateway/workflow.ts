import { discussion } from './discussion.ts';
import { workbook } from './documents.ts';
import { search, select } from './query.ts';
import { download, fieldsOf, refuse, requireFields, type Call, type Json, type Service } from './router.ts';
import type { Member, World } from './school.ts';
import { contentTypeOf } from './static.ts';

/*
 * The workflow of dangers, repairs and disputes. Members of the school dispatch, handle and accept a report step by
 * step. Each step checks the state of the report and the rights of the member, and notifies the members concerned.
 */

const STATES = {
  CREATED: '待分派',
  ASSIGNED: '待处理',
  PROCESSING: '处理中',
  RESOLVED: '待验收',
  COMPLETED: '已完成',
  CANCELED: '已撤销',
};
export type State = keyof typeof STATES;
const OPEN: readonly State[] = ['CREATED', 'ASSIGNED', 'PROCESSING', 'RESOLVED'];
export const isOpen = ({ state }: Report) => OPEN.includes(state);

/** Persons are member ids joined by ",". Times are epoch milliseconds. */
export interface Report {
  id: string;
  domain: string;
  state: State;
  description: string;
  areaId?: string;
  area?: { name: string };
  createBy: string;
  createTime: number;
  /** The member who took the last step. */
  updateBy: string;
  /** The time of the last step. */
  updateTime: number;
  handler?: string;
  /** Whether a dispatcher has read a new dispute. Other kinds don't use this. */
  readState?: boolean;
  [field: string]: Json;
}

interface Step {
  from: readonly State[];
  /** The field with the members who may take the step. By default, all dispatchers may. */
  by?: 'handler' | 'acceptor';
  /** The fields that the request may set. */
  fields: readonly string[];
  /** The field for the time of the step, if the app doesn't send the time. */
  time?: string;
  /** Returns the next state, or undefined if the request is invalid. */
  to: (body: Json) => State | undefined;
}

export const nextStateBy = (field: string, states: Record<string, State>) => (body: Json) =>
  Object.hasOwn(states, body[field]) ? states[body[field]] : undefined;

export const dispatchStep = (...fields: string[]): Step => ({
  from: ['CREATED'],
  fields: ['handler', 'acceptor', 'solveEndTime', ...fields],
  to: ({ handler, acceptor, solveEndTime }) => (handler && acceptor && solveEndTime ? 'ASSIGNED' : undefined),
});
export const handleStep = (...fields: string[]): Step => ({
  from: ['ASSIGNED', 'PROCESSING'],
  by: 'handler',
  fields: ['processState', 'processDescription', ...fields],
  to: nextStateBy('processState', { PROCESSED: 'RESOLVED', PROCESSING: 'PROCESSING', RETURN: 'CREATED' }),
});
/** Returns the step after which a report is completed or goes back to its handlers. */
export const acceptStep = (outcome: string, passed: string, refused: string, ...fields: string[]): Step => ({
  from: ['RESOLVED'],
  by: 'acceptor',
  fields: [outcome, ...fields],
  to: nextStateBy(outcome, { [passed]: 'COMPLETED', [refused]: 'ASSIGNED' }),
});

export interface Kind {
  /** The name of the kind in paths and ids, such as "danger" in "/v1/danger/create" and "danger-1". */
  path: string;
  bundleId: string;
  permissionPrefix: string;
  /** The name of the kind in messages, such as "隐患" in "有一条隐患待处理". */
  noun: string;
  exportPath: string;
  /**
   * With `handler: 'handlers'`, the field `handler` contains member ids, and replies also have a field `handlers` with
   * the names and phone numbers of these members.
   */
  persons: Readonly<Record<string, string>>;
  /** "search/mine" finds the member's own reports, "searchAboutMe" all reports that concern the member. */
  ownSearchPath: 'searchAboutMe' | 'search/mine';
  historyPath: string;
  commentLikesPath: string;
  /** Whether all remaining steps can be taken with one request. */
  quick?: true;
  /** Converts a report, as it was after a step, to an entry of the history. Default: the whole report. */
  toHistoryEntry?: (after: Report) => Json;
  /** The fields of steps that the app always sends, even if they are empty. */
  alwaysSent: readonly string[];
  /** Returns the fields that depend on the kind. Throws a refusal if the request is invalid. */
  ownFields: (body: Json, domain: string) => Json;
  steps: Record<string, Step>;
  onChange?: (report: Report) => void;
}

/** The common settings of kinds whose last step is "accept". */
export const withAcceptance = {
  persons: { handler: 'handlers', assistors: 'assistor', acceptor: 'acceptors' },
  ownSearchPath: 'searchAboutMe',
  historyPath: ':id/history',
  commentLikesPath: 'comment/like',
  quick: true,
} as const;

interface Entry {
  report: Report;
  /** The report after each step, the oldest first. `createTime` is the time of the step. */
  history: Report[];
}

const includesId = (ids: string | null | undefined, id: string) => !!ids && ids.split(',').includes(id);

export function workflow(service: Service<Call>, world: World, kind: Kind) {
  const { path, bundleId, permissionPrefix, noun, steps, persons } = kind;
  const entries = new Map<string, Entry>();
  const reports = () => [...entries.values()].map(({ report }) => report);
  const may = (member: Member, action: string) => world.hasPermission(member, `${permissionPrefix}:${action}`);

  const find = (id: string, { school }: Call): Entry => {
    const entry = entries.get(id);
    if (!entry) throw refuse(404, '不存在该记录或已被删除');
    if (entry.report.domain !== school.id) throw refuse(1104, '您没有对应操作权限');
    return entry;
  };
  const check = (allowed: boolean) => {
    if (!allowed) throw refuse(1104, '您没有对应操作权限');
  };
  const checkState = ({ report }: Entry, states: readonly State[]) => {
    if (!states.includes(report.state)) throw refuse(409, `该${noun}${STATES[report.state]}，请刷新后重试`);
  };

  const mayTake = ({ by }: Step, report: Report, member: Member) =>
    by ? includesId(report[by], member.id) : may(member, 'dispatch');
  const isNamed = (report: Report, fields: string[], { id }: Member) =>
    fields.some((field) => includesId(report[field], id));
  const waitsFor = (report: Report, member: Member) =>
    report.domain === member.domain &&
    Object.values(steps).some((step) => step.from.includes(report.state) && mayTake(step, report, member));

  /** Stores a report after a step, and notifies the members concerned. */
  const save = (entry: Entry) => {
    const { id, domain, state, description, createBy, updateBy, updateTime } = entry.report;
    const helperFields = Object.keys(persons).filter((field) => field !== 'acceptor');
    entries.set(id, entry);
    kind.onChange?.(entry.report);
    const isRecipient = (member: Member) => {
      if (!isOpen(entry.report)) return member.id === createBy;
      if (state === 'PROCESSING') return false;
      return waitsFor(entry.report, member) || (state === 'ASSIGNED' && isNamed(entry.report, helperFields, member));
    };
    world.notify(
      world.members.filter((member) => member.domain === domain && member.id !== updateBy && isRecipient(member)),
      {
        message: `${isOpen(entry.report) ? '有一条' : '您上报的'}${noun}${STATES[state]}：${description}`,
        appBundleId: bundleId,
        recordId: id,
        createTime: updateTime,
      },
    );
  };

  /** Returns a new report without storing it. */
  const create = (body: Json, by: Member, time = Date.now(), number = entries.size + 1): Entry => {
    const { id: createBy, domain } = by;
    const { description, images, audio, contactPhone } = body;
    requireFields(body, 'state', 'areaIds', 'contactPhone');
    if (!description) throw refuse(400, '请填写文字描述');
    const report: Report = {
      id: `${path}-${number}`,
      domain,
      state: 'CREATED',
      description,
      images,
      audio,
      contactPhone,
      ...kind.ownFields(body, domain),
      createBy,
      createTime: time,
      updateBy: createBy,
      updateTime: time,
    };
    return { report, history: [report] };
  };
  const withChange = (
    { report, history }: Entry,
    change: Partial<Report>,
    { id: updateBy }: Member,
    time: number,
  ): Entry => {
    const next = { ...report, ...change, updateBy, updateTime: time };
    return { report: next, history: [...history, { ...next, createTime: time }] };
  };
  /** Returns the report after a step, without storing the change. */
  const afterStep = (entry: Entry, name: string, body: Json, by: Member, time = Date.now()): Entry => {
    if (name === 'cancel') return withChange(entry, { state: 'CANCELED' }, by, time);
    const step = steps[name]!;
    const state = step.to(body);
    if (!state) throw refuse(400, '请把信息填写完整');
    // taking a step again clears its fields, and those of all later steps
    const names = Object.keys(steps);
    const outdated = names
      .slice(names.indexOf(name))
      .flatMap((later) => [...steps[later]!.fields, steps[later]!.time ?? []].flat());
    const change: Partial<Report> = { ...Object.fromEntries(outdated.map((field) => [field, undefined])), state };
    for (const field of step.fields) {
      change[field] = field.endsWith('Time') && body[field] ? Date.parse(body[field]) : body[field];
    }
    if (step.time) change[step.time] = time;
    const named: string[] = Object.keys(persons).flatMap((field) => change[field]?.split(',') ?? []);
    if (named.some((id) => world.member(id)?.domain !== by.domain)) throw refuse(400, '只能选择本校人员');
    const next = withChange(entry, change, by, time);
    // if the acceptor rejects the work, the history shows the state RESOLVED for this step
    if (step.by === 'acceptor' && state !== 'COMPLETED') next.history.at(-1)!.state = 'RESOLVED';
    return next;
  };
  /** Takes all remaining steps, as far as the state allows, and returns the report. */
  const afterAllSteps = (entry: Entry, body: Json, by: Member): Entry =>
    Object.keys(steps).reduce(
      (last, name) => (steps[name]!.from.includes(last.report.state) ? afterStep(last, name, body, by) : last),
      entry,
    );

  service.post(`/v1/${path}/create`, ({ member, body }) => {
    check(may(member, 'create'));
    save(create(body, member));
  });
  for (const [name, step] of Object.entries(steps)) {
    service.post(`/v1/${path}/:id/${name}`, (call) => {
      const entry = find(call.params['id']!, call);
      checkState(entry, step.from);
      check(mayTake(step, entry.report, call.member));
      requireFields(call.body, ...step.fields.filter((field) => kind.alwaysSent.includes(field)));
      save(afterStep(entry, name, call.body, call.member));
    });
  }
  if (kind.quick) {
    service.post(`/v1/${path}/quick/create`, ({ member, body }) => {
      check(may(member, 'quick'));
      requireFields(body, ...kind.alwaysSent);
      save(afterAllSteps(create(body, member), body, member));
    });
    service.post(`/v1/${path}/:id/deal`, (call) => {
      const entry = find(call.params.id, call);
      checkState(entry, OPEN);
      check(may(call.member, 'quick'));
      requireFields(call.body, ...kind.alwaysSent, ...fieldsOf(entry.report));
      if (entry.report['images'] && !call.body.imgList?.length) throw refuse(400, '缺少上报的照片');
      save(afterAllSteps(entry, call.body, call.member));
    });
  }
  service.post(`/v1/${path}/:id/cancel`, (call) => {
    const { member } = call;
    const entry = find(call.params.id, call);
    const { createBy, readState } = entry.report;
    checkState(entry, ['CREATED']);
    check(may(member, 'cancel') && (may(member, 'dispatch') || (createBy === member.id && !readState)));
    save(afterStep(entry, 'cancel', {}, member));
  });

  const toJson = (report: Report): Report => {
    const person = (id: string) => ({ id, name: world.member(id)?.name, mobile: world.member(id)?.phone });
    return {
      ...report,
      creator: { name: world.member(report.createBy)?.name },
      school: { name: world.school(report.domain).name },
      ...Object.fromEntries(
        Object.entries(persons).map(([ids, names]) => [names, report[ids]?.split(',').map(person)]),
      ),
    };
  };
  const page = (rows: Report[], body: Json) => {
    const found = search(rows, body);
    return { ...found, rows: found.rows.map(toJson) };
  };

  service.post(`/v1/${path}/:id/read`, (call) => {
    if (!entries.has(call.params.id)) return null;
    const { report } = find(call.params.id, call);
    if (report.readState === false) report.readState = waitsFor(report, call.member);
    return toJson(report);
  });
  service.post(`/v1/${path}/${kind.historyPath}`, (call) =>
    find(call.params['id']!, call)
      .history.map(toJson)
      .map(kind.toHistoryEntry ?? ((after) => after)),
  );
  service.post(`/v1/${path}/search`, ({ school, body }) =>
    page(
      reports().filter(({ domain }) => domain === school.id),
      body,
    ),
  );
  service.post(`/v1/${path}/${kind.ownSearchPath}`, ({ member, body }) => {
    const concerns = (report: Report) =>
      waitsFor(report, member) ||
      isNamed(report, Object.keys(persons), member) ||
      entries.get(report.id)!.history.some(({ updateBy }) => updateBy === member.id);
    const reported = ({ createBy }: Report) => createBy === member.id;
    return page(reports().filter(kind.ownSearchPath === 'search/mine' ? reported : concerns), body);
  });

  /** The to-dos from all the user's schools. */
  service.post(`/v1/${path}/search/todo`, ({ account, body }) => {
    // if `state` contains every open state, the app asks for all open reports, not only for the to-dos
    const wantsAll = OPEN.every((state) => includesId(body.state, state));
    const rows = reports().filter((report) =>
      account.members.some((member) => (wantsAll ? report.domain === member.domain : waitsFor(report, member))),
    );
    return page(rows, body);
  });
  service.post(`/v1/${path}/search/allTodo`, ({ account, member }) => {
    const rows = select(
      reports().filter((report) => account.members.some((one) => waitsFor(report, one))),
      { sort: 'updateTime DESC' },
    );
    const num = rows.length;
    const state = rows[0]?.state;
    const message = rows[0]?.description;
    const quick = kind.quick && may(member, 'quick') && { quickNum: num, quickState: state, quickMessage: message };
    return { totalNum: num, totalState: state, totalMessage: message, ...quick };
  });

  service.get(`/v1/${path}/${kind.exportPath}`, ({ school, query }) => {
    const { key, areaId, start, end, equipmentId } = query;
    const rows = select(reports(), {
      sort: 'createTime DESC',
      filters: [
        { name: 'domain', value: school.id },
        { name: 'description', op: '*', value: key },
        { name: 'areaId', value: areaId },
        { name: 'deviceId', value: equipmentId },
        { name: 'createTime', op: '>=', value: start },
        { name: 'createTime', op: '<=', value: end },
      ],
    }).map(toJson);
    const time = (value: number) => new Date(value).toLocaleString('zh-CN', { timeZone: 'Asia/Shanghai' });
    const table = rows.map(({ description, area, creator, createTime, state, handlers }) => [
      ...[description, area?.name, creator.name, time(createTime), STATES[state]],
      handlers?.map(({ name }: Json) => name).join('、'),
    ]);
    const titles = ['文字描述', '区域', '上报人', '上报时间', '状态', '处理负责人'];
    const name = `${noun}列表.xlsx`;
    return download(workbook([titles, ...table]), contentTypeOf(name), name);
  });

  world.reportCreators.set(path, (body, by) => save(create(body, by)));

  const { comment, like } = discussion(service, path, kind.commentLikesPath, find);

  const counts = (domain: string) =>
    Object.fromEntries(
      OPEN.map((state) => [
        state,
        reports().filter((report) => report.domain === domain && report.state === state).length,
      ]),
    );

  return {
    counts,
    reports,
    toJson,
    steps: Object.keys(steps),
    comment,
    like,
    // for sample reports, whose steps are in the past
    createReport: (body: Json, by: Member, time: number, number: number) => save(create(body, by, time, number)),
    takeStep: (id: string, step: string, body: Json, by: Member, time: number) =>
      save(afterStep(entries.get(id)!, step, body, by, time)),
  };
}
