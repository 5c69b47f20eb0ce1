import type { Phone } from './app.ts';

export async function chooseTopics(phone: Phone, ...names: string[]): Promise<void> {
  await phone.tap(/^主题/);
  for (const name of names) await phone.front.getByRole('checkbox', { name }).check();
  await phone.tap('确定');
}

export interface SafetyRecordKind {
  path: string;
  /** The start of page names such as "WorkingMeetingAddPage". */
  page: string;
  /** Also the start of two labels: "会议" has the fields "会议开始时间" and "会议结束时间". */
  name: string;
  /** The label of the field that is searched. */
  title: string;
  /** The labels and values of the other text fields. */
  fields: Record<string, string>;
  /** Part of the file name of an exported sheet. */
  sheet: string;
  /** Part of the file name of a downloaded attachment. */
  attachment: string;
}

export const KINDS: SafetyRecordKind[] = [
  {
    path: '/v1/appapi/safetyRecordMeeting',
    page: 'WorkingMeeting',
    name: '会议',
    title: '中心议题',
    fields: { 会议地点: '会议室', 会议主持: '周明远', 记录人: '陈志刚', 参会人员: '全体班主任', 会议主要内容: '部署' },
    sheet: '安稳工作会议记录',
    attachment: '安稳工作会议附件',
  },
  {
    path: '/v1/appapi/safetyRecordWork',
    page: 'WorkingRecord',
    name: '工作',
    title: '工作标题',
    fields: { 相关人员: '陈志刚', 详细记录: '已更换' },
    sheet: '工作记录',
    attachment: '安全工作附件',
  },
  {
    path: '/v1/appapi/safetyRecordTrain',
    page: 'TraningRecord',
    name: '培训',
    title: '教育培训内容',
    fields: {
      培训地点: '操场',
      主办单位: '消防大队',
      培训对象: '全体教师',
      培训人数: '68',
      培训时长: '1.5',
      培训效果评估: '全部通过',
    },
    sheet: '培训记录',
    attachment: '安全培训附件',
  },
  {
    path: '/v1/appapi/safetyRecordDrill',
    page: 'DrillRecord',
    name: '演练',
    title: '演练名称',
    fields: {
      演练方式: '实地演练',
      组织部门: '安全办公室',
      演练具体内容: '疏散',
      演练效果: '良好',
      存在问题: '楼梯拥堵',
      改进措施: '错开下楼',
    },
    sheet: '演练记录',
    attachment: '应急演练附件',
  },
];

export const YEAR = new Date().getFullYear();
export const TITLE = '更换(二楼)灭火器&演练';

export async function fillNewRecord(phone: Phone, { page, name, title, fields }: SafetyRecordKind): Promise<void> {
  const { front } = phone;
  await phone.open(`${page}AddPage`);
  await chooseTopics(phone, '用电安全', '消防安全');
  await front.getByLabel(`${name}开始时间`).fill(`${YEAR}-01-01T09:00`);
  await front.getByLabel(`${name}结束时间`).fill(`${YEAR}-01-01T10:30`);
  for (const [label, value] of Object.entries(fields)) await front.getByLabel(label).fill(value);
  await front.getByLabel(title).fill(TITLE);
}
