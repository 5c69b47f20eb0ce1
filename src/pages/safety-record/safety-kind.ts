import { attachments, kept, topics, type Field, type Offered, type RecordData } from '../../components/fields/field';
import type { Loaded } from '../../components/loaded';

/** Stands for safety records in `changes` and `whenSent`. */
export const SAFETY_RECORD = Symbol('safety record');

/** A kind of record of what a school does for safety: all that tells one kind from another. */
export interface SafetyKind {
  /** What its pages begin with. */
  page: 'WorkingMeeting' | 'WorkingRecord' | 'TraningRecord' | 'DrillRecord';
  path: string;
  /** The rights to it are "right:create", "right:export" … */
  right: string;
  texts: Record<'list' | 'own' | 'add' | 'edit' | 'detail' | 'search', string> & {
    /** One of them, beside its day. */
    record: string;
    /** In the names of exported sheets and of downloaded attachments. */
    sheet: string;
    attachment: string;
  };
  /** What a row says: the field that the search looks into, and who it was for. */
  title: string;
  about?: (record: RecordData) => string;
  /** How the school's list says when a record was made. */
  timeFormat: string;
  /** Where its types are listed, if it has any. */
  types?: string;
  /** Its service lists the user's own in any order, unless it is told one. */
  unsorted?: true;
  /** A record that its service refuses can be asked for again. */
  patient?: true;
  /** Besides topics and attachments. */
  fields: (types: Loaded<readonly Offered[]>) => readonly Field[];
}

export const TOPICS = topics('topicId', 'topicName', '主题', '请选择主题');
export const FILES = attachments('fileList', '相片或视频');

/** What a record consists of, from top to bottom. */
export const fieldsOf = (kind: SafetyKind, types: Loaded<readonly Offered[]>): readonly Field[] => [
  TOPICS,
  ...kind.fields(types),
  kept('share', (shared) => (Number(shared) === 1 ? 1 : 0)),
  FILES,
];
