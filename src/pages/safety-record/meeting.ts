/*
 * Describes safety meetings for the shared safety record pages: their texts, address, rights and
 * form fields. It doesn't set `staysWhenRefused`, so the detail page passes a refusal on to
 * `closeWhenRefused`.
 */
import { line, period, text } from '../../components/fields/field';
import type { SafetyKind } from './safety-kind';

export const MEETING: SafetyKind = {
  page: 'WorkingMeeting',
  path: '/v1/appapi/safetyRecordMeeting',
  right: 'smeeting',
  texts: {
    list: '安全会议',
    own: '管理我的安全会议记录',
    add: '新建安全会议记录',
    edit: '编辑安全会议记录',
    detail: '安全会议记录详情',
    search: '搜索中心议题',
    record: '会议记录',
    sheet: '安稳工作会议记录',
    attachment: '安稳工作会议附件',
  },
  titleKey: 'title',
  timeFormat: 'yyyy/MM/dd HH:mm',
  // The field named 'title' holds the meeting's main topic, and `titleKey` refers to it by that
  // name.
  fields: () => [
    ...period('会议'),
    line('site', '会议地点', '请输入开会地点', '请输入会议地点', { max: 30 }),
    line('compere', '会议主持', '请输入主持人姓名', '请输入会议主持', { max: 10 }),
    line('record', '记录人', '请输入记录人姓名', '请输入记录人', { max: 10 }),
    text('attend', '参会人员', '请输入会议相关人员名单', '请输入参会人员', 200),
    text('title', '中心议题', '请填写本次会议的中心议题', '请输入中心议题', 100),
    text('content', '会议主要内容', '请填写本次会议主要内容', '请输入会议内容', 5000),
  ],
};
