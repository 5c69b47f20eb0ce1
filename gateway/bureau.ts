/*
 * Serves inspection tasks and their tables, with all state held in memory and filled from the
 * samples at start. A school joins a task, answers the questions of its tables, adds stamped
 * documents and reports the task, which takes `joinState` from WAIT through JOIN to REPORTED. A
 * timer then runs the review, which sets RETURN or FINISH. A table has separate states for answers
 * and document, and a report needs both to be REPORTED in all tables of the task. Routes for a
 * single record find it through `taskOf` or `tableOf`, which also check the school.
 */
import { workbook } from './documents.ts';
import { search, select } from './query.ts';
import { download, refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { INSPECTIONS, type Group, type TableSample } from './sample-inspections.ts';
import type { Member } from './school.ts';
import { contentTypeOf } from './static.ts';

type State = 'NEW' | 'REPORTED' | 'FALLBACK';

/** A table that a school fills in for a task. */
interface Table {
  id: string;
  domain: string;
  checkLedgerName: string;
  title: string;
  reportState: State;
  attachmentState: State;
  remark?: string;
  attachmentUrl?: string;
  /** The parts with their questions. */
  parts: Json[];
  /** The answers by the id of the question. */
  answers: Map<string, Json>;
  /** The school's notes by the id of the part. */
  notes: Map<string, string>;
}

interface Task {
  id: string;
  domain: string;
  name: string;
  note: string;
  taskState: string;
  joinState: string;
  ledgers: Table[];
  /**
   * Decides the outcome of the review. A sample with a remark starts at 1, so its next report
   * makes it 2 and is accepted.
   */
  submissionCount: number;
  [field: string]: Json;
}

const DAY = 24 * 3_600_000;
const WAITING = ['WAIT', 'JOIN', 'RETURN'];
/** The time until the bureau reviews a submitted task. */
const REVIEW_MS = 3000;
const RETURN_REMARK = '灭火器检查记录缺少签字，请补充后重新填报并盖章';

/** Returns the questions of some parts, also from nested groups. */
const questionsOf = (nodes: Json[]): Json[] =>
  nodes.flatMap(({ items, itemOptions }) => (items ? questionsOf(items) : itemOptions));

/**
 * Builds ids from positions: the second question in the first part of `inspection-1-table-1` is
 * `inspection-1-table-1-1-2`. A group with nested groups becomes a node with `items`, any other a
 * node with `itemOptions`, and `questionsOf` relies on that difference.
 */
function toParts(id: string, groups: Group[]): Json[] {
  return groups.map(([name, content], index) => {
    const node = { id: `${id}-${index + 1}`, name: name.replace('*', '') };
    const grouped = content.filter((one) => Array.isArray(one));
    if (grouped.length) return { ...node, items: toParts(node.id, grouped) };
    return { ...node, itemOptions: content.map((one, place) => ({ id: `${node.id}-${place + 1}`, ...one })) };
  });
}

/**
 * An asterisk at the end of a group's name marks a part that isn't a self-check. It is read from
 * the sample here because `toParts` has already removed it from the part's name.
 */
function toTable(id: string, domain: string, { name, title, parts }: TableSample): Table {
  return {
    id,
    domain,
    checkLedgerName: name,
    title,
    reportState: 'NEW',
    attachmentState: 'NEW',
    parts: toParts(id, parts).map((part, index) => ({
      ...part,
      code: `P${index + 1}`,
      isSelfCheck: parts[index]![0].endsWith('*') ? 'NO' : 'YES',
    })),
    answers: new Map(),
    notes: new Map(),
  };
}

/** The fields that the app sends for each part of a table, even if they are empty. */
const PART_FIELDS = [
  ...['checkItemId1', 'checkItemCode1', 'note'],
  ...['result', 'passed', 'areaId', 'reportDetail', 'reportImgs', 'reportAudio', 'reportAudioTime'].map(
    (name) => `checkResults.${name}`,
  ),
];

/** Inspections by the education bureau. Schools fill in tables and submit them, and the bureau reviews them. */
export const bureau: Feature = ({ patrol }, world) => {
  const tasks = new Map<string, Task>();
  const reporters = (domain: string) =>
    world.members.filter((member) => member.domain === domain && mayReport(member) && member.role !== 'police');
  const mayReport = (member: Member) => member.userType === 'STAFF' && world.hasPermission(member, 'bureau:process');
  const notifyReporters = ({ id, domain }: Task, message: string, createTime?: number) =>
    world.notify(reporters(domain), { message, appBundleId: 'bureau', recordId: id, createTime });

  // Fills in a table without any problem: a RADIO question gets '1', a POINT question its full
  // points, and a TEXT question a short text or, if it has `textOptions`, a JSON list with a value
  // for each field.
  const fillIn = (table: Table) => {
    for (const { id, type, point, textOptions } of questionsOf(table.parts)) {
      const fields = textOptions && JSON.parse(textOptions).map((field: Json) => ({ id: field.id, value: '见附表' }));
      const result = { RADIO: '1', POINT: point, TEXT: fields ? JSON.stringify(fields) : '无' }[type as 'RADIO'];
      table.answers.set(id, { itemOptionId: id, result, passed: 1 });
    }
    for (const { id } of table.parts) table.notes.set(id, '已逐项自查，未发现问题。');
    Object.assign(table, { reportState: 'REPORTED', attachmentState: 'REPORTED' });
    const stamped = world.photo(`${table.checkLedgerName}（盖章）`);
    const list = encodeURIComponent('附件清单.xlsx');
    table.attachmentUrl = `${stamped},${world.url}/storage/document/${list}`;
  };

  INSPECTIONS.forEach(({ school: domain, daysAgo, by, tables, remark, ...sample }, index) => {
    const id = `inspection-${index + 1}`;
    // Sample dates move with the start of the gateway. With `daysAgo` 5, the task started 4 days
    // ago and ends in 17 days.
    const createTime = Date.now() - daysAgo * DAY;
    const task: Task = {
      id,
      domain,
      ...sample,
      createTime,
      startTime: createTime + DAY,
      endTime: createTime + 22 * DAY,
      publishDomainInfo: by && { name: by },
      ledgers: tables.map((table, place) => toTable(`${id}-table-${place + 1}`, domain, table)),
      submissionCount: remark ? 1 : 0,
    };
    tasks.set(id, task);
    // Must run before `returnToSchool`, since filling in sets both states to REPORTED and would
    // wipe out the FALLBACK of the first table.
    if (!['WAIT', 'JOIN'].includes(task.joinState)) task.ledgers.forEach(fillIn);
    if (remark) returnToSchool(task, remark);
    if (WAITING.includes(task.joinState)) {
      notifyReporters(
        task,
        remark ? `${by}退回了“${task.name}”：${remark}` : `${by}发布了检查任务：${task.name}`,
        createTime,
      );
    }
  });
  // three of the 500 questions are answered, the first with a problem
  const [startedTable] = tasks.get('inspection-4')!.ledgers;
  questionsOf(startedTable!.parts)
    .slice(0, 3)
    .forEach(({ id }, index) =>
      startedTable!.answers.set(id, { itemOptionId: id, result: index ? '1' : '2', passed: index && 1 }),
    );
  Object.assign(startedTable!.answers.get(questionsOf(startedTable!.parts)[0].id), {
    areaId: 'primary-area-3',
    reportDetail: '讲台旁的插座面板松动',
    reportImgs: world.photo('松动的插座'),
  });

  // Sends back only the first table. The others stay REPORTED, so the school redoes one table
  // before it can report again. The sample loop above already calls this, which works because
  // function declarations are hoisted; a `const` would not be initialized yet.
  function returnToSchool(task: Task, remark: string) {
    task.joinState = 'RETURN';
    Object.assign(task.ledgers[0]!, { reportState: 'FALLBACK', attachmentState: 'FALLBACK', remark });
  }

  /** The bureau sends the first submission of a task back to the school, and accepts the second. */
  const review = (task: Task) => {
    if (task.submissionCount === 1) {
      returnToSchool(task, RETURN_REMARK);
      notifyReporters(task, `教育局退回了“${task.name}”：${RETURN_REMARK}`);
    } else {
      task.joinState = 'FINISH';
      notifyReporters(task, `“${task.name}”已通过教育局审核`);
    }
  };

  const check = (allowed: boolean) => {
    if (!allowed) throw refuse(1104, '您没有对应操作权限');
  };
  // Lets a staff member through with a missing record, so that each route can choose: `existing`
  // turns it into a 404, while the read routes return undefined. A record of another school is
  // refused.
  const checkAccess = <T extends { domain: string }>(record: T | undefined, { member }: Call): T | undefined => {
    check(member.userType === 'STAFF' && (!record || record.domain === member.domain));
    return record;
  };
  const taskOf = (call: Call) => checkAccess(tasks.get(call.params['id']!), call);
  const tableOf = (call: Call) => {
    const table = [...tasks.values()].flatMap(({ ledgers }) => ledgers).find(({ id }) => id === call.params['id']);
    return checkAccess(table, call);
  };
  const existing = <T>(record: T | undefined): T => {
    if (!record) throw refuse(404, '检查任务不存在或已被删除');
    return record;
  };
  const checkState = (allowed: unknown, message: string) => {
    if (!allowed) throw refuse(409, message);
  };
  // Leaves out the maps, which JSON would turn into empty objects, and the parts. The detail route
  // sends all three joined together.
  const tableToJson = ({ parts: _parts, answers: _answers, notes: _notes, ...table }: Table) => table;

  // With `forAll`, covers the schools of every member of the account, otherwise only that of the
  // calling member. Schools where the member isn't staff don't count.
  const tasksOf = ({ account, member }: Call, forAll: boolean) => {
    const members = forAll ? account.members : [member];
    const domains = members.filter(({ userType }) => userType === 'STAFF').map(({ domain }) => domain);
    return [...tasks.values()].filter(({ domain }) => domains.includes(domain));
  };
  patrol.post('/v1/checkMainTask/search', (call) => {
    const page = search(tasksOf(call, call.query['forAll'] === 'true'), call.body);
    return { ...page, rows: page.rows.map(({ ledgers: _ledgers, ...task }) => task) };
  });
  patrol.post('/v1/checkMainTask/handleCount', (call) => {
    const waiting = select(tasksOf(call, call.query['forAll'] === 'true'), {
      sort: 'createTime DESC',
      filters: [{ name: 'joinState', op: 'in', value: WAITING }],
    });
    const counts = WAITING.map((state) => [state, waiting.filter(({ joinState }) => joinState === state).length]);
    return { ...Object.fromEntries(counts), message: waiting[0]?.name ?? '' };
  });

  patrol.post('/v1/checkMainTask/:id/read', (call) => {
    const task = taskOf(call);
    return task && { ...task, ledgers: task.ledgers.map(tableToJson) };
  });
  patrol.post('/v1/checkMainTask/:id/join', (call) => {
    const task = existing(taskOf(call));
    check(mayReport(call.member));
    checkState(task.taskState === 'START', '检查不在进行中，无法参与');
    checkState(task.joinState === 'WAIT', '本校已参与该检查');
    task.joinState = 'JOIN';
  });
  patrol.post('/v1/checkMainTask/:id/report', (call) => {
    const task = existing(taskOf(call));
    check(mayReport(call.member));
    // A reported task is refused until the review has changed its state, so one submission can't
    // be counted twice or start a second timer.
    checkState(['JOIN', 'RETURN'].includes(task.joinState), '该任务已提报，请刷新后重试');
    const ready = task.ledgers.every(
      (table) => table.reportState === 'REPORTED' && table.attachmentState === 'REPORTED',
    );
    checkState(ready, '还有表格未填报或盖章文件未上传');
    task.joinState = 'REPORTED';
    task.submissionCount++;
    setTimeout(() => review(task), REVIEW_MS).unref();
  });

  patrol.post('/v1/checkTask/:id/read', (call) => {
    const table = tableOf(call);
    return table && tableToJson(table);
  });
  patrol.post('/v1/checkTask/:id/ledger/detail', (call) => {
    const { parts, answers, notes } = existing(tableOf(call));
    // Copies each node and joins the saved notes and answers to it by id, without touching the
    // stored parts. Questions not answered yet get an undefined `checkResult`, which JSON leaves
    // out.
    const answered = (node: Json): Json => ({
      ...node,
      note: notes.get(node.id),
      items: node.items?.map(answered),
      itemOptions: node.itemOptions?.map((option: Json) => ({ ...option, checkResult: answers.get(option.id) })),
    });
    return parts.map(answered);
  });

  const checkEditable = ({ id, reportState, attachmentState }: Table, what: 'answers' | 'documents') => {
    const task = [...tasks.values()].find(({ ledgers }) => ledgers.some((ledger) => ledger.id === id))!;
    // During JOIN, answers can still be changed after they were submitted, but a document needs
    // submitted answers first. After RETURN, only what was sent back can be changed, and answers
    // and document each lock once they are REPORTED again. Any other `joinState` finds no entry
    // and is refused.
    const editable = {
      JOIN: { answers: reportState !== 'FALLBACK', documents: reportState === 'REPORTED' },
      RETURN: { answers: reportState === 'FALLBACK', documents: attachmentState !== 'REPORTED' },
    }[task.joinState];
    checkState(task.taskState !== 'PUBLISH' && editable?.[what], '当前状态不能修改，请刷新后重试');
  };
  /** Stores all answers from a request, or none if one of them is invalid. */
  const saveAnswers = (table: Table, { checkItems, unPassedNum }: Json, complete: boolean) => {
    checkEditable(table, 'answers');
    requireFields(checkItems, ...PART_FIELDS);
    const questionById = new Map(questionsOf(table.parts).map((question) => [question.id, question]));
    const results: Json[] = checkItems.flatMap(({ checkResults }: Json) => checkResults);
    const isInvalid = ({ itemOptionId, result, areaId }: Json) => {
      const { type, point, options } = questionById.get(itemOptionId) ?? {};
      if (!type || (areaId && world.area(areaId)?.domain !== table.domain)) return true;
      if (result === '' || result === undefined) return complete && type !== 'TEXT';
      // The range is negated so that a text that isn't a number fails too: with `point` 5, '5' is
      // valid, '6' and 'abc' are not.
      if (type === 'POINT') return !(Number(result) >= 0 && Number(result) <= Number(point));
      return type === 'RADIO' && !JSON.parse(options).some(({ id }: Json) => `${id}` === `${result}`);
    };
    if (results.some(isInvalid)) throw refuse(400, '检查结果有误，请核对后重新提交');
    if (complete) {
      if (results.length < questionById.size) throw refuse(400, '请填写完成后再提交内容');
      // `passed` may arrive as a number or a text, but `unPassedNum` has to be a number: two
      // results with 0 and '0' need exactly 2.
      const failed = results.filter(({ passed }) => `${passed}` === '0').length;
      if (failed !== unPassedNum) throw refuse(400, '不通过项数与检查结果不一致');
    }
    // Replaces everything saved before, so a question missing from the request loses its answer.
    // This has to stay after all checks, or a refused request would leave data behind.
    table.answers = new Map(results.map((result) => [result.itemOptionId, result]));
    table.notes = new Map(checkItems.map(({ checkItemId1, note }: Json) => [checkItemId1, note]));
  };
  patrol.post('/v1/checkTask/:id/ledger/stage', (call) => saveAnswers(existing(tableOf(call)), call.body, false));
  patrol.post('/v1/checkTask/:id/ledger/submit', (call) => {
    const table = existing(tableOf(call));
    saveAnswers(table, call.body, true);
    // Reached only if `saveAnswers` didn't throw. The stage route leaves the state as it is, so a
    // first draft alone doesn't make the table ready to report.
    table.reportState = 'REPORTED';
  });

  patrol.post('/v1/checkTask/:id/attachment/report', (call) => {
    const table = existing(tableOf(call));
    check(mayReport(call.member));
    checkEditable(table, 'documents');
    if (!call.body.urls?.length) throw refuse(400, '请选择盖章文件');
    Object.assign(table, { attachmentUrl: call.body.urls.join(), attachmentState: 'REPORTED' });
  });

  patrol.get('/v1/checkTask/:id/ledger/download', (call) => {
    const { title, checkLedgerName, parts, answers } = existing(tableOf(call));
    const rows = questionsOf(parts).map((question) => {
      const { result, passed, reportDetail } = answers.get(question.id) ?? {};
      const choices: Json[] = JSON.parse(question.options ?? '[]');
      // RADIO results are option ids, so the sheet shows the option's name. Questions without
      // options show the result itself.
      const answer = choices.find(({ id }) => `${id}` === `${result}`)?.name ?? result;
      return [question.title, answer, `${passed}` === '0' ? '不通过' : '通过', reportDetail];
    });
    const name = `${checkLedgerName}.xls`;
    return download(
      workbook([[title || checkLedgerName], ['检查项', '结果', '结论', '隐患'], ...rows]),
      contentTypeOf(name),
      name,
    );
  });
};
