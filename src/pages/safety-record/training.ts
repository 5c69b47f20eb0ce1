/*
 * Configures the training record, one kind of safety record: its request path, right, display
 * texts and form fields. The object keeps no state, and each call of `fields` builds the fields
 * again.
 */
import { line, period, text } from '../../components/fields/field';
import type { SafetyKind } from './safety-kind';

export const TRAINING: SafetyKind = {
  page: 'TraningRecord',
  path: '/v1/appapi/safetyRecordTrain',
  right: 'straning',
  texts: {
    list: '安全培训',
    own: '管理我的安全培训记录',
    add: '新建安全培训记录',
    edit: '编辑安全培训记录',
    detail: '安全培训记录详情',
    search: '搜索教育培训内容',
    record: '培训记录',
    sheet: '培训记录',
    attachment: '安全培训附件',
  },
  titleKey: 'content',
  timeFormat: 'yyyy-MM-dd HH:mm:ss',
  // A record whose sponsor is undefined shows the label with nothing after it.
  extraLine: ({ sponsor = '' }) => `主办单位：${sponsor}`,
  fields: () => [
    ...period('培训'),
    line('site', '培训地点', '请输入培训地点', '请输入培训地点', { max: 30 }),
    text('sponsor', '主办单位', '请输入主办单位', '请输入主办单位', 200),
    line('objects', '培训对象', '请输入培训人姓名或组名', '请输入培训人姓名或组名', { max: 30 }),
    line('number', '培训人数', '请输入培训人数', '请输入培训人数', {
      // `numeric` would remove the point from 1.5 and accept 15.
      keys: 'decimal',
      max: 5,
      // The pattern needs digits from start to end, so 12 passes, while 1.5 and an empty text
      // don't. A truthy `record` in the draft's start skips this check.
      wrong: (count, draft) => (draft.start().record || /^\d+$/.test(`${count}`) ? '' : '培训人数必须是数字'),
    }),
    line('duration', '培训时长（小时）', '请输入培训时长', '请输入培训时长', { keys: 'decimal', max: 4 }),
    text('content', '教育培训内容', '请填写本次教育培训内容', '请输入教育培训内容', 5000),
    text('assess', '培训效果评估', '请填写培训效果评估', '请输入培训效果评估', 200),
  ],
};
