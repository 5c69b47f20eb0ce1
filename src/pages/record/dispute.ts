/*
 * Describes disputes as a `RecordKind`: paths, texts, tabs, and the stages with their form fields.
 * The stages are ordered, because `stageOf` returns an index into them: 1 is the dispatch, 2 the
 * processing, and 3, the length, means completed. Fields of the report are constants so that
 * `fields` and `validationOrder` can hold the same objects in different orders. Both later stages
 * leave their time to the service, so `bodyOf` doesn't send it.
 */
import {
  areas,
  deadline,
  media,
  choiceFromPage,
  radioChoice,
  persons,
  phone,
  text,
  timeInWords,
  voice,
  type RecordData,
} from '../../components/fields/field';
import type { RecordKind, Tab } from './record-kind';

const type = choiceFromPage('typeId', '纠纷类型', 'DisputeTypePage', '请选择纠纷类型');
const relation = choiceFromPage('relationId', '纠纷关系', 'DisputeRelationPage', '请选择纠纷关系');
/**
 * `send` follows the spread, so it replaces one that `text` may set. It trims the ends: " 争吵 "
 * becomes "争吵", and `undefined` stays `undefined`.
 */
const description = {
  ...text('description', '纠纷文字描述', '请输入纠纷文字描述（100字以内）', '请填写纠纷文字描述'),
  send: (value: string | undefined) => value?.trim(),
};
const place = areas('areaIds', '所在区域', '请选择所在区域', true);
const contact = phone('contactPhone', '联系方式');

/**
 * Used for the to-do list and within the list of the whole school. "PROCESSING" and "ASSIGNED"
 * share a tab because both wait for the same stage, index 2.
 */
const TODO_TABS: readonly Tab[] = [
  { label: '待分派', states: ['CREATED'] },
  { label: '待化解', states: ['PROCESSING', 'ASSIGNED'] },
];
const ALL_TAB: Tab = { label: '全部', states: [] };
/**
 * Besides being tabs, these supply the labels of ended disputes in the reporter's own list.
 */
const ENDED_TABS: readonly Tab[] = [
  { label: '已化解', states: ['COMPLETED'] },
  { label: '已撤销', states: ['CANCELED'] },
];

/** The label for whether a dispatcher has read the dispute. */
export const readStateLabel = ({ readState }: RecordData) => (readState ? '已查看' : '未查看');

/** Disputes: conflicts between people at a school. */
export const DISPUTE: RecordKind = {
  id: 'dispute',
  pagePrefix: 'Dispute',
  service: 'dispute_url',
  path: '/v1/dispute',
  historyPath: '/history/readEx/:id',
  commentLikesPath: '/v1/dispute/comment/like',
  rightPrefix: 'dispute',
  scanKind: 'DISPUTE',
  filter: 'dispute',
  debounceTime: 1000,
  texts: {
    app: '纠纷排查',
    report: '纠纷排查',
    detail: '纠纷排查流程',
    todo: '待办纠纷',
    done: '已完成',
    waiting: '相关人员正在处理中',
  },
  oversight: ['dispute:dispatch', 'dispute:process'],
  scopes: [
    {
      mine: true,
      path: '/search/mine',
      tabs: [ALL_TAB, { label: '待化解', states: ['CREATED'] }, ...ENDED_TABS],
      // "COMPLETED" gives 已化解 and "CANCELED" gives 已撤销. Other states, even "ASSIGNED", show only
      // whether the dispute has been read.
      stateLabel: (record) =>
        ENDED_TABS.find(({ states }) => states.includes(record['state']))?.label ?? readStateLabel(record),
      detail: 'DisputeDetailMinePage',
    },
    { mine: false, path: '/search', tabs: [ALL_TAB, ...TODO_TABS, ...ENDED_TABS] },
  ],
  todoTabs: TODO_TABS,
  cancelUntilRead: true,
  subject: place,
  // The line for the recording has a text only if there is none.
  lines: ({ description, type, relation, area, audio }) => [
    ['描述', description],
    ['纠纷类型', type?.name],
    ['纠纷关系', relation?.name],
    ['区域', area?.name],
    ['语音', audio ? undefined : '无'],
  ],
  stages: [
    {
      name: 'create',
      title: '纠纷上报详情',
      fields: [type, relation, description, media('images', '相片或视频'), voice('audio', '语音描述'), place, contact],
      validationOrder: [description, place, type, relation, contact],
    },
    {
      name: 'dispatch',
      title: '纠纷分派',
      time: 'dispatchTime',
      timeSetBy: 'service',
      fields: [
        { ...persons('handler', 'handlers', '处理负责人', 6, '请选择负责人'), calls: true },
        { ...persons('assistor', 'assistors', '处理协办人', 7), calls: true },
        persons('police', 'polices', '处理校警', 8),
        radioChoice('plan', '制定方案', { STABLE: '稳控方案', DEFUSE: '化解方案' }),
        text('defuseSuggest', '化解矛盾建议', '请输入处理要求（100字以内）', '请输入化解矛盾建议'),
        {
          ...deadline('solveEndTime', '化解时限', '请选择整改时限'),
          // Must come after the spread to replace the text that `deadline` provides.
          textOf: ({ solveEndTime }: RecordData) => timeInWords(solveEndTime),
        },
      ],
    },
    {
      name: 'process',
      title: '纠纷化解',
      label: '待化解',
      submitters: 'handler',
      time: 'processTime',
      timeSetBy: 'service',
      fields: [
        radioChoice('processState', '处理状态', { PROCESSED: '已化解', PROCESSING: '未化解', RETURN: '退回' }),
        text('processDescription', '处理补充说明', '请输入处理补充说明（100字以内）'),
        media('processImages', '相片或视频'),
      ],
    },
  ],
};
