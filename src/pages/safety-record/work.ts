/*
 * Configures the work record, a kind of safety record whose form begins with a category. It
 * consists of paths, texts and field definitions, and keeps no state.
 */
import { category, hiddenField, line, period, text } from '../../components/fields/field';
import type { SafetyKind } from './safety-kind';

export const WORK: SafetyKind = {
  page: 'WorkingRecord',
  path: '/v1/appapi/safetyRecordWork',
  right: 'sworking',
  texts: {
    list: '安全记录',
    own: '管理我的安全记录',
    add: '新建安全记录',
    edit: '编辑安全记录',
    detail: '安全工作详情',
    search: '搜索工作标题',
    record: '工作记录',
    sheet: '工作记录',
    attachment: '安全工作附件',
  },
  titleKey: 'theme',
  timeFormat: 'yyyy-MM-dd HH:mm:ss',
  typesPath: '/v1/webapi/safetyRecordWorkType/findAll',
  unsorted: true,
  // `types` becomes the options of the first field, so another list of types needs another call.
  fields: (types) => [
    category('workTypeId', '工作分类', types, '请选择工作分类'),
    ...period('工作'),
    hiddenField('site'),
    line('theme', '工作标题', '请输入工作标题', '请输入工作标题', { max: 30 }),
    text('concerned', '相关人员', '请输入相关人员名单', '请输入相关人员名单', 200),
    text('record', '详细记录', '请填写详细记录', '请输入详细记录', 5000),
  ],
};
