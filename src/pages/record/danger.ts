/*
 * Describes dangers as data: where their requests go, which texts and rights they use, and which
 * fields each stage has. The properties shared with other kinds are spread in first, so the ones
 * written here take precedence. The stages run from the report through dispatch and processing to
 * acceptance. They are linked by field names: `submitters` of the last two stages, `handler` and
 * `acceptor`, are the names of person fields filled in at dispatch, so renaming one means renaming
 * the other.
 */
import {
  areas,
  checks,
  choice,
  deadline,
  media,
  radioChoice,
  persons,
  phone,
  text,
  voice,
} from '../../components/fields/field';
import { WITH_ACCEPTANCE, scopesOf } from './with-acceptance';
import type { RecordKind } from './record-kind';

/**
 * One field object for two uses, as `subject` and in the `create` stage, so a change to its name
 * or texts affects both.
 */
const place = areas('areaIds', '隐患区域', '请选择所在区域');

/** Dangers on the school's grounds or nearby. */
export const DANGER: RecordKind = {
  ...WITH_ACCEPTANCE,
  id: 'danger',
  pagePrefix: 'Danger',
  service: 'danger_url',
  path: '/v1/danger',
  rightPrefix: 'danger',
  scanKind: 'DANGER',
  filter: 'danger',
  debounceTime: 1000,
  texts: {
    app: '隐患排查',
    report: '隐患上报',
    detail: '隐患详情',
    todo: '待办隐患',
    done: '完成',
  },
  quick: { pagePrefix: 'Danger', report: '隐患上报流程' },
  scopes: scopesOf('我的隐患', '全校隐患'),
  subject: place,
  // `area` can be missing; its line then has the value undefined instead of causing an error.
  lines: ({ description, area }) => [
    ['隐患文字描述', description],
    ['区域', area?.name],
  ],
  stages: [
    {
      name: 'create',
      title: '隐患上报信息',
      fields: [
        text('description', '隐患文字描述', '请输入隐患文字描述（最多100字）', '请填写隐患内容'),
        media('images', '相片或视频', 9),
        voice('audio', '语音描述'),
        place,
        phone('contactPhone', '联系方式'),
      ],
    },
    {
      name: 'dispatch',
      title: '隐患分派',
      time: 'dispatchTime',
      fields: [
        choice('level', '隐患级别', { NORMAL: '一般隐患', SERIOUS: '重大隐患' }, '请选择隐患级别'),
        choice(
          'type',
          '隐患类别',
          { ON_CAMPUS: '校内安全隐患', AROUND_CAMPUS: '校园周边隐患', OTHER: '其他不稳定因素' },
          '请选择隐患类别',
        ),
        checks('检查内容'),
        deadline('solveEndTime', '整改时段', '请选择整改时段'),
        persons('handler', 'handlers', '处理负责人', 1, '请选择负责人'),
        persons('assistors', 'assistor', '处理协办人', 2),
        persons('acceptor', 'acceptors', '验收人员', 3, '请选择验收人'),
        text('processRequirement', '处理要求', '请输入处理要求（100字以内）'),
      ],
    },
    {
      name: 'process',
      title: '隐患处理',
      submitters: 'handler',
      time: 'processTime',
      fields: [
        radioChoice('processState', '处理状态', { PROCESSED: '已处理', PROCESSING: '处理中', RETURN: '退回' }),
        text('processDescription', '处理补充说明', '请输入处理补充说明（100字以内）'),
        media('processResources', '相片或视频'),
      ],
    },
    {
      name: 'accept',
      title: '隐患验收',
      submitters: 'acceptor',
      time: 'acceptanceTime',
      fields: [
        radioChoice('verifyState', '验收状态', { PASSED: '验收通过', UNPASSED: '验收不通过' }),
        text('suggestion', '验收意见', '请输入验收意见（100字以内）'),
      ],
    },
  ],
};
