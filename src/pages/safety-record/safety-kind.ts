import {
  attachments,
  hiddenField,
  topics,
  type Field,
  type Option,
  type RecordData,
} from '../../components/fields/field';
import type { Loaded } from '../../components/page/loaded';

/** Identifies safety records in the option `changes` of `action`, and in `whenChanged`. */
export const SAFETY_RECORD = Symbol('safety record');

/** What differs between the kinds of safety records. They share all pages. */
export interface SafetyKind {
  /** The start of the page names: "WorkingMeeting" for "WorkingMeetingListPage". */
  page: 'WorkingMeeting' | 'WorkingRecord' | 'TraningRecord' | 'DrillRecord';
  path: string;
  /** The start of the permissions: "smeeting" for "smeeting:create". */
  right: string;
  texts: Record<'list' | 'own' | 'add' | 'edit' | 'detail' | 'search', string> & {
    /** The name of a single record, shown after the date. */
    record: string;
    /** Part of the file names of exported sheets. */
    sheet: string;
    /** Part of the file names of downloaded attachments. */
    attachment: string;
  };
  /** The record's field that lists show as the title. The service searches the same field. */
  titleKey: string;
  extraLine?: (record: RecordData) => string;
  /** The format of `createTime` in the school's list. */
  timeFormat: string;
  typesPath?: string;
  /** Whether the service sends the user's own records unsorted, unless the request contains `sort`. */
  unsorted?: true;
  /** Whether the detail page stays open after a refusal, so that the user can try again. */
  staysWhenRefused?: true;
  /** Returns the fields between the topics and the attachments. */
  fields: (types: Loaded<readonly Option[]>) => readonly Field[];
}

export const TOPICS = topics('topicId', 'topicName', '主题', '请选择主题');
export const FILES = attachments('fileList', '相片或视频');

export const fieldsOf = (kind: SafetyKind, types: Loaded<readonly Option[]>): readonly Field[] => [
  TOPICS,
  ...kind.fields(types),
  hiddenField('share', (shared) => (Number(shared) === 1 ? 1 : 0)),
  FILES,
];
