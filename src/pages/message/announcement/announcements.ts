/*
 * Provides the sample data of the announcement pages and keeps the chosen recipients in local
 * storage. Only ids are stored: `storeRecipients` writes them and `readRecipients` looks them up
 * in `RECIPIENTS`, so callers get the shared objects and may compare them by identity.
 */
import { sameId } from '../../../core/texts/texts';
/* No service provides announcements yet, so the pages show sample data. */

const REGULATION = '学校饮用水卫生管理规定';

export interface AnnouncementAttachment {
  id?: number;
  title: string;
  imgsrc: string;
  link?: string;
  size: string;
}

const row = (title: string) => ({ title, author: '教育局', creatime: '2018-07-19 11:03:34' });

/**
 * Nine rows: one for the new version and eight with the same title, each a separate object.
 */
export const ANNOUNCEMENTS = [row('校园安全平台新版本上线通知'), ...Array.from({ length: 8 }, () => row(REGULATION))];

export const ANNOUNCEMENT = {
  title: REGULATION,
  subtitle: '副标题',
  author: '云溪市教育局',
  creatime: '2018-07-19 11:03:34',
  content: '各位家长，你们好！',
};

const FILE = 'assets/imgs/file.svg';

export const ATTACHMENTS: AnnouncementAttachment[] = [
  { title: '任务图片', imgsrc: FILE, link: '', size: '1.3M' },
  { title: '培训视频', imgsrc: FILE, link: '', size: '21.8M' },
];

const TEACHERS = ['王老师', '李老师', '张老师'];
/**
 * The separator at the end joins the repetitions, so the text has 24 names and ends with a
 * separator.
 */
export const READ_BY = `${TEACHERS.join('、')}、`.repeat(8);
export const UNREAD_BY = TEACHERS.join('、');

export interface Recipient {
  id: number;
  name: string;
  duty: string;
  orgname: string;
}

export interface RecipientGroup {
  id: number;
  groupname: string;
  ulist: Recipient[];
}

const recipients = (orgname: string, duty: string, entries: [id: number, name: string][]) =>
  entries.map(([id, name]) => ({ id, name, duty, orgname }));

/**
 * Ids must be unique across the groups, not just within one, because `readRecipients` searches all
 * members together and takes the first match.
 */
export const RECIPIENTS: RecipientGroup[] = [
  {
    id: 1,
    groupname: '校内人员',
    ulist: recipients('安全工作组', '教师', [
      [1, '王老师'],
      [2, '李老师'],
      [3, '张老师'],
      [4, '赵老师'],
    ]),
  },
  {
    id: 2,
    groupname: '责任校警',
    ulist: recipients('辖区派出所', '民警', [
      [155, '陈警官'],
      [166, '刘警官'],
      [177, '周警官'],
      [188, '吴警官'],
    ]),
  },
];

const STORAGE_KEY = 'receiveno';

/** Returns the stored recipients, in the order chosen. Signing out doesn't delete them. */
export function readRecipients(): Recipient[] {
  const people = RECIPIENTS.flatMap(({ ulist }) => ulist);
  const ids = (localStorage.getItem(STORAGE_KEY) ?? '').split(',').map((id) => id.trim());
  // An id that matches nobody yields an empty array, which `flatMap` drops, so people removed from
  // `RECIPIENTS` vanish from the choice without an error.
  return ids.flatMap((id) => people.find((one) => sameId(one.id, id)) ?? []);
}

export function storeRecipients(recipients: Recipient[]): void {
  // `join` without an argument puts commas between the ids, which `readRecipients` splits at:
  // members 2 and 1 are stored as "2,1".
  localStorage.setItem(STORAGE_KEY, recipients.map(({ id }) => id).join());
}
