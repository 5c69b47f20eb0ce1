import { readFileSync } from 'node:fs';
import { expect, test, type Phone } from './app.ts';

const PHOTO = 'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGM4ISeHFTEMLQkAkL9BAbKfPiIAAAAASUVORK5CYII=';
const CLIP = readFileSync(new URL('../gateway/clip.mp4', import.meta.url)).toString('base64');

const tap = ({ front }: Phone, name: string | RegExp) => front.getByRole('button', { name }).tap();
const answer = ({ page }: Phone, name: string) =>
  page.getByRole('alertdialog').getByRole('button', { name, exact: true }).tap();
const said = ({ page }: Phone, text: string) => expect(page.getByRole('status')).toHaveText(text);
const rows = ({ front }: Phone) => front.locator('app-safety-record-row');

async function menu(phone: Phone, entry: string): Promise<void> {
  await tap(phone, '更多');
  await phone.page.getByRole('button', { name: entry, exact: true }).tap();
}

async function chooseTopics(phone: Phone, ...names: string[]): Promise<void> {
  await tap(phone, /^主题/);
  for (const name of names) await phone.front.getByRole('checkbox', { name }).check();
  await tap(phone, '确定');
}

interface Kind {
  page: string;
  resource: string;
  /** Begins the labels of its times. */
  about: string;
  /** The field that a search looks into. */
  title: string;
  fields: Record<string, string>;
  /** How exported sheets and downloaded attachments are called. */
  list: RegExp;
  sheet: RegExp;
  attachment: string;
}

const KINDS: Kind[] = [
  {
    ...{ page: 'WorkingMeeting', resource: 'safetyRecordMeeting', about: '会议', title: '中心议题' },
    fields: { 会议地点: '会议室', 会议主持: '周明远', 记录人: '陈志刚', 参会人员: '全体班主任', 会议主要内容: '部署' },
    ...{ list: /^\d{4}年度安稳工作会议记录_\d{14}/, sheet: /^\d{4}年\d\d月\d\d日安稳工作会议记录_\d{14}/ },
    attachment: '安稳工作会议附件',
  },
  {
    ...{ page: 'WorkingRecord', resource: 'safetyRecordWork', about: '工作', title: '工作标题' },
    fields: { 相关人员: '陈志刚', 详细记录: '已更换' },
    ...{ list: /^\d{4}年度工作记录_\d{14}/, sheet: /^\d{4}年\d\d月\d\d日工作记录_\d{14}/ },
    attachment: '安全工作附件',
  },
  {
    ...{ page: 'TraningRecord', resource: 'safetyRecordTrain', about: '培训', title: '教育培训内容' },
    fields: {
      ...{ 培训地点: '操场', 主办单位: '消防大队', 培训对象: '全体教师', 培训人数: '68', 培训时长: '1.5' },
      培训效果评估: '全部通过',
    },
    ...{ list: /^\d{4}年度培训记录_\d{14}/, sheet: /^\d{4}年\d\d月\d\d日培训记录_\d{14}/ },
    attachment: '安全培训附件',
  },
  {
    ...{ page: 'DrillRecord', resource: 'safetyRecordDrill', about: '演练', title: '演练名称' },
    fields: {
      ...{ 演练方式: '实地演练', 组织部门: '安全办公室', 演练具体内容: '疏散', 演练效果: '良好' },
      ...{ 存在问题: '楼梯拥堵', 改进措施: '错开下楼' },
    },
    ...{ list: /^\d{4}年度演练记录_\d{14}/, sheet: /^\d{4}年\d\d月\d\d日演练记录_\d{14}/ },
    attachment: '应急演练附件',
  },
];
