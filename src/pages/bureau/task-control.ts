/** What the school can do with an inspection and one of its tables. */
export interface TaskControl {
  /** The label of the inspection's main button. */
  taskTxt: string;
  /** 0: can only view the tables. 1: can join. 2: can fill in the tables. 3: has reported. */
  taskStatus: 0 | 1 | 2 | 3;
  tableTxt: string;
  canEditTable: boolean;
  canEditDocuments: boolean;
}

type Rule = [
  states: [task: string, join: string, report: string, attachment: string],
  ...[taskTxt: string, taskStatus: TaskControl['taskStatus'], tableTxt: string, table: boolean, documents: boolean],
];

/** The first matching rule applies. "*" matches any state. */
const RULES: readonly Rule[] = [
  [['PUBLISH', '*', '*', '*'], '查看表格', 0, '查看', false, false],
  [['*', 'WAIT', '*', '*'], '开始检查', 1, '查看', false, false],
  [['*', 'JOIN', 'NEW', '*'], '进入填报', 2, '填报', true, false],
  // A submitted table can be changed until the whole inspection is reported.
  [['*', 'JOIN', 'REPORTED', '*'], '进入填报', 2, '编辑', true, true],
  [['*', 'JOIN', '*', '*'], '进入填报', 2, '查看', false, false],
  [['*', 'REPORTED', '*', '*'], '查看填报', 3, '查看', false, false],
  [['*', 'FINISH', '*', '*'], '查看填报', 3, '查看', false, false],
  // In a returned inspection, only returned tables and unreported documents can be changed.
  [['*', 'RETURN', 'FALLBACK', 'REPORTED'], '修改填报', 2, '编辑', true, false],
  [['*', 'RETURN', 'FALLBACK', '*'], '修改填报', 2, '编辑', true, true],
  [['*', 'RETURN', '*', 'REPORTED'], '修改填报', 2, '查看', false, false],
  [['*', 'RETURN', '*', '*'], '修改填报', 2, '查看', false, true],
  [['*', '*', '*', '*'], '查看表格', 0, '查看', false, false],
];

export function getTaskControl(taskState = '', joinState = '', reportState = '', attachmentState = ''): TaskControl {
  const states = [taskState, joinState, reportState, attachmentState];
  const matches = ([wanted]: Rule) => states.every((state, index) => wanted[index] === '*' || wanted[index] === state);
  const [, taskTxt, taskStatus, tableTxt, canEditTable, canEditDocuments] = RULES.find(matches)!;
  return { taskTxt, taskStatus, tableTxt, canEditTable, canEditDocuments };
}
