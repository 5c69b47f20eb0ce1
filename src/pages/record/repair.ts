/*
 * Describes device repairs as data for the shared record pages and service. The texts, scopes and
 * stages fill the pages, while `service`, `path` and the stage names determine where requests go.
 * A repair passes through the stages in the order given here.
 */
import {
  deadline,
  device,
  media,
  money,
  radioChoice,
  persons,
  phone,
  text,
  voice,
} from '../../components/fields/field';
import { WITH_ACCEPTANCE, scopesOf } from './with-acceptance';
import type { RecordKind } from './record-kind';

/**
 * The same object is the first field of the form and the kind's `subject`, from which the report
 * page derives the places.
 */
const unit = device('equipmentId', '设备名称', '请选择报修设备');

/**
 * The shared defaults are spread first, so the entries below win. `id` differs from the preset
 * name 'repair' and is what change notices use. The people chosen under 'handler' and 'acceptor'
 * while dispatching are named as `submitters` of the later stages, so these names must stay equal.
 */
export const REPAIR: RecordKind = {
  ...WITH_ACCEPTANCE,
  id: 'equipment',
  pagePrefix: 'Repair',
  service: 'equipment_url',
  path: '/v1/repair',
  rightPrefix: 'equipment.record',
  scanKind: 'EQUIPMENT',
  isAboutDevices: true,
  filter: 'repair',
  debounceTime: 0,
  texts: {
    app: '设备报修',
    report: '设备报修',
    detail: '报修详情',
    todo: '待办设备报修',
    done: '完成',
  },
  quick: { pagePrefix: 'Repair', report: '设备报修流程' },
  scopes: scopesOf('我的报修', '全校报修'),
  subject: unit,
  // A repair can lack a device, and the first line then shows a general text.
  lines: ({ device, description, area }) => [
    ['设备名称', device?.name ?? '其他设备'],
    ['设备报修文字描述', description],
    ['区域', area?.name],
  ],
  stages: [
    {
      name: 'create',
      title: '设备报修信息',
      fields: [
        unit,
        text('description', '设备报修文字描述', '请输入设备报修文字描述（100字以内）', '请填写文字描述'),
        media('images', '相片或视频'),
        voice('audio', '语音描述'),
        phone('contactPhone', '联系方式'),
      ],
    },
    {
      name: 'dispatch',
      title: '设备报修分派',
      fixedValues: { shareable: true },
      fields: [
        deadline('solveEndTime', '整改时段', '请选择整改时间'),
        persons('handler', 'handlers', '处理负责人', 4, '请选择负责人'),
        persons('acceptor', 'acceptors', '验收人员', 5, '请选择验收人'),
        text('processRequire', '处理要求', '请输入处理要求（100字以内）'),
      ],
    },
    {
      name: 'process',
      title: '设备报修处理',
      submitters: 'handler',
      fields: [
        radioChoice('processState', '处理状态', { PROCESSED: '已处理', PROCESSING: '处理中', RETURN: '退回' }),
        money('amount', '花费总金额'),
        text('processDescription', '处理补充说明', '请输入处理补充说明（100字以内）'),
        media('processImages', '相片或视频'),
      ],
    },
    {
      name: 'accept',
      title: '设备报修验收',
      submitters: 'acceptor',
      fields: [
        radioChoice('acceptResult', '验收状态', { PASS: '验收通过', NOPASS: '验收不通过' }),
        text('acceptDescription', '验收意见', '请输入验收意见（100字以内）'),
      ],
    },
  ],
};
