/*
 * Describes emergency drills for the shared safety record pages: their texts, address, rights and
 * form fields. With `staysWhenRefused`, the detail page stays open when its load is refused.
 */
import { line, period, text } from '../../components/fields/field';
import type { SafetyKind } from './safety-kind';

export const DRILL: SafetyKind = {
  page: 'DrillRecord',
  path: '/v1/appapi/safetyRecordDrill',
  right: 'sdrill',
  texts: {
    list: '应急演练',
    own: '管理我的应急演练记录',
    add: '新建应急演练记录',
    edit: '编辑应急演练记录',
    detail: '应急演练详情',
    search: '搜索演练名称',
    record: '演练记录',
    sheet: '演练记录',
    attachment: '应急演练附件',
  },
  titleKey: 'name',
  timeFormat: 'yyyy/MM/dd HH:mm:ss',
  unsorted: true,
  staysWhenRefused: true,
  // The order here is also the order of the lines on the detail page, where the state comes first.
  fields: () => [
    ...period('演练'),
    line('name', '演练名称', '请输入演练名称', '请输入演练名称', { max: 30 }),
    line('way', '演练方式', '请输入演练方式', '请输入演练方式', { max: 30 }),
    line('department', '组织部门', '请输入组织部门', '请输入组织部门', { max: 30 }),
    text('content', '演练具体内容', '请输入演练具体内容', '请输入演练具体内容', 5000),
    text('result', '演练效果', '请填写演练效果', '请输入演练效果', 200),
    text('issue', '存在问题', '请填写存在问题', '请输入存在问题', 200),
    text('measure', '改进措施', '请填写改进措施', '请输入改进措施', 200),
  ],
};
