/** A sample visit. The first one in `VISITS` has the id "visit-1", and so on. */
export interface VisitSample {
  host: 'teacher' | 'principal';
  /** The parent who booked the visit. */
  by?: 'mother' | 'parent';
  /** The guest whom the host invited. */
  guest?: { name: string; sex: '男' | '女'; mobile: string };
  idCard: string;
  /** 0 is today, -1 is yesterday. */
  day: number;
  /** 15.5 is 15:30. Ignored for visits "on site", which began half an hour ago. */
  hour: number;
  reason: string;
  followNumber?: number;
  licensePlate?: string;
  /** Undefined if unanswered. Unanswered and "granted" visits in the past expire. */
  state?: 'granted' | 'on site' | 'over' | 'refused' | 'cancelled';
}

const mother = { host: 'teacher', by: 'mother', idCard: '330702198806124526' } as const;
const parent = { host: 'teacher', by: 'parent', idCard: '330702198503084548' } as const;
const invited = { host: 'teacher', state: 'granted' } as const;
const engineer = { guest: { name: '钱立军', sex: '男', mobile: '13700000021' }, idCard: '330702197911024513' } as const;
const trainer = { guest: { name: '胡敏', sex: '女', mobile: '13700000022' }, idCard: '330702198304174520' } as const;
const reader = { guest: { name: '丁一凡', sex: '男', mobile: '13700000023' }, idCard: '330702199001254537' } as const;

export const VISITS: readonly VisitSample[] = [
  { ...mother, day: 1, hour: 15.5, reason: '想了解孩子最近的数学学习情况' },
  { ...mother, day: 2, hour: 9, reason: '送孩子的体检报告', licensePlate: '云A5K218', state: 'granted' },
  { ...parent, day: 0, hour: 0, reason: '参加家长开放日', followNumber: 1, state: 'on site' },
  { ...mother, day: -6, hour: 14, reason: '商量孩子的座位调整', state: 'over' },
  { ...mother, day: -9, hour: 10, reason: '课间给孩子送课本', state: 'refused' },
  { ...mother, day: -3, hour: 16, reason: '领取竞赛证书', followNumber: 2, state: 'granted' },
  { ...mother, day: 3, hour: 8.5, reason: '当面提交转班申请', state: 'cancelled' },
  { ...parent, day: -12, hour: 13.5, reason: '期中家长面谈', state: 'over' },
  { ...parent, day: -5, hour: 11, reason: '接孩子去看牙', state: 'granted' },
  { ...parent, host: 'principal', day: 1, hour: 10, reason: '对放学路口的安全提几点建议' },
  { ...invited, ...engineer, day: 1, hour: 9.5, reason: '检修教室多媒体设备', licensePlate: '云A88Q06' },
  { ...invited, ...trainer, day: -4, hour: 14, reason: '急救培训', followNumber: 2 },
  { ...invited, ...reader, day: -15, hour: 15, reason: '阅读分享会', state: 'over' },
  { ...invited, ...trainer, day: -20, hour: 9, reason: '心理健康讲座', state: 'cancelled' },
  { ...invited, ...engineer, day: 0, hour: 0, reason: '更换投影灯泡', state: 'on site' },
  { ...invited, host: 'principal', ...reader, day: 2, hour: 10, reason: '洽谈图书捐赠' },
];
