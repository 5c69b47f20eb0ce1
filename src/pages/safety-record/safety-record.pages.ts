/*
 * Maps the page names used in navigation to a page component and the kind it shows. Four
 * components serve all four kinds, and the preset alone tells them apart.
 */
import type { KindName } from './kinds';

/**
 * Each component is imported only when its function is called, so listing a page here doesn't load
 * its code.
 */
const list = () => import('./school-list.page').then((m) => m.SafetySchoolListPage);
const own = () => import('./own-list.page').then((m) => m.SafetyOwnListPage);
const form = () => import('./form.page').then((m) => m.SafetyFormPage);
const detail = () => import('./detail.page').then((m) => m.SafetyDetailPage);

/**
 * The key must match the pages' input `kind`, which turns the name into the kind's object.
 */
const preset = (kind: KindName) => ({ kind });
const meeting = preset('meeting');
const work = preset('work');
const training = preset('training');
const drill = preset('drill');

/**
 * The list pages build these names from `SafetyKind.page`, a part such as "Add" or "Mylist", and
 * "Page". A key must therefore repeat the kind's spelling exactly, including "Traning".
 */
export const SAFETY_RECORD_PAGES = {
  WorkingMeetingListPage: { page: list, preset: meeting },
  WorkingMeetingMylistPage: { page: own, preset: meeting },
  WorkingMeetingAddPage: { page: form, preset: meeting },
  WorkingMeetingEditPage: { page: form, preset: meeting },
  WorkingMeetingDetailPage: { page: detail, preset: meeting },

  WorkingRecordListPage: { page: list, preset: work },
  WorkingRecordMylistPage: { page: own, preset: work },
  WorkingRecordAddPage: { page: form, preset: work },
  WorkingRecordEditPage: { page: form, preset: work },
  WorkingRecordDetailPage: { page: detail, preset: work },

  TraningRecordListPage: { page: list, preset: training },
  TraningRecordMylistPage: { page: own, preset: training },
  TraningRecordAddPage: { page: form, preset: training },
  TraningRecordEditPage: { page: form, preset: training },
  TraningRecordDetailPage: { page: detail, preset: training },

  DrillRecordListPage: { page: list, preset: drill },
  DrillRecordMylistPage: { page: own, preset: drill },
  DrillRecordAddPage: { page: form, preset: drill },
  DrillRecordEditPage: { page: form, preset: drill },
  DrillRecordDetailPage: { page: detail, preset: drill },
};
