/** What a school may do with an inspection and its tables at the moment. */
export interface TaskControl {
  /** The button that leads on. */
  taskTxt: string;
  /** 0 the tables can only be looked at, 1 the school can join, 2 it is at work, 3 it has reported. */
  taskStatus: 0 | 1 | 2 | 3;
  tableTxt: string;
  canEditTable: boolean;
  canEditDocuments: boolean;
}

type Rule = [
  states: [task: string, join: string, report: string, attachment: string],
  ...[taskTxt: string, taskStatus: TaskControl['taskStatus'], tableTxt: string, table: boolean, documents: boolean],
];

/** The first rule that fits decides; "*" fits any state. */
const RULES: readonly Rule[] = [
  [['PUBLISH', '*', '*', '*'], '查看表格', 0, '查看', false, false],
  [['*', 'WAIT', '*', '*'], '开始检查', 1, '查看', false, false],
  [['*', 'JOIN', 'NEW', '*'], '进入填报', 2, '填报', true, false],
  // What was submitted can be changed until the task itself is reported.
  [['*', 'JOIN', 'REPORTED', '*'], '进入填报', 2, '编辑', true, true],
  [['*', 'JOIN', '*', '*'], '进入填报', 2, '查看', false, false],
  [['*', 'REPORTED', '*', '*'], '查看填报', 3, '查看', false, false],
  [['*', 'FINISH', '*', '*'], '查看填报', 3, '查看', false, false],
  // In a returned task only what the bureau doesn't hold as reported can be changed.
  [['*', 'RETURN', 'FALLBACK', 'REPORTED'], '修改填报', 2, '编辑', true, false],
  [['*', 'RETURN', 'FALLBACK', '*'], '修改填报', 2, '编辑', true, true],
  [['*', 'RETURN', '*', 'REPORTED'], '修改填报', 2, '查看', false, false],
  [['*', 'RETURN', '*', '*'], '修改填报', 2, '查看', false, true],
  [['*', '*', '*', '*'], '查看表格', 0, '查看', false, false],
];

/** What the states of a task, and of one table in it, allow. */
export function getTaskControl(taskState = '', joinState = '', reportState = '', attachmentState = ''): TaskControl {
  const states = [taskState, joinState, reportState, attachmentState];
  const fits = ([wanted]: Rule) => states.every((state, index) => wanted[index] === '*' || wanted[index] === state);
  const [, taskTxt, taskStatus, tableTxt, canEditTable, canEditDocuments] = RULES.find(fits)!;
  return { taskTxt, taskStatus, tableTxt, canEditTable, canEditDocuments };
}
