/** The label of a state, and the CSS class for its colour. */
export type StateTag = readonly [label: string, colour: string];

type Tags = Readonly<Record<string, StateTag>>;

export const TASK_STATES: Tags = {
  PUBLISH: ['已发布', 'green'],
  START: ['进行中', 'orange'],
  END: ['已结束', ''],
};

/** The states of a school's participation in an inspection. */
export const JOIN_STATES: Tags = {
  WAIT: ['待参与', 'orange'],
  JOIN: ['已参与', 'green'],
  REPORTED: ['已提报', ''],
  RETURN: ['被退回', 'red'],
  FINISH: ['已完成', ''],
};

export const TABLE_STATES: Tags = {
  NEW: ['表格未填报', 'orange'],
  REPORTED: ['表格已填报', ''],
  FALLBACK: ['表格被退回', 'red'],
};

/** Returned documents must be uploaded again, so they count as missing. */
export const DOCUMENT_STATES: Tags = {
  NEW: ['盖章文件未上传', 'orange'],
  REPORTED: ['盖章文件已上传', ''],
  FALLBACK: ['盖章文件未上传', 'red'],
};
