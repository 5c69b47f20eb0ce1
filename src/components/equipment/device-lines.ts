import { formatDate } from '@angular/common';
import type { Line } from '../records/lines.component';

const GAIN_TYPES: Record<string, string> = { SELF: '自行采购', TRANSFER: '划拨', BIDDING: '招标采购', OTHER: '其他' };

const day = (time?: string | number) => time && formatDate(time, 'yyyy-MM-dd', 'en');

/**
 * Returns the details of a unit, a procurement project or a technical system. Some records have their name, model and
 * manager in `device`, others directly.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export function deviceLines(record: any): Line[] {
  const kind = record.device ?? record;
  return [
    ['设备名称', kind.name],
    ['设备编号', record.code],
    ['规格型号', kind.model],
    ['获取方式', GAIN_TYPES[record.gainType ?? kind.gainType]],
    ['配置时间', day(record.configTime)],
    ['有效期至', day(record.expiredTime)],
    ['管理负责人', [kind.manager, kind.mobile].filter(Boolean).join(' ')],
  ];
}
