/** A sample request for leave. The number in its id is its position in `LEAVES`. */
export interface LeaveSample {
  school: string;
  /** The parent who made the request. */
  by: string;
  /** The class index and seat of the pupil: "0/1" is the first pupil of the first class. */
  child: string;
  /** The day of the request, counted from today. */
  asked: number;
  /** The first day of the leave, counted from today. */
  from: number;
  /** The length of the leave, 1 by default. */
  days?: number;
  /** Only for sick leave. */
  disease?: string;
  cause: string;
  picture?: string;
  /** RETURN: withdrawn by the parent. CANCELED: granted, then withdrawn by the head teacher. */
  state?: 'PASSED' | 'REFUSED' | 'RETURN' | 'CANCELED';
  /** The head teacher's remark. */
  remark?: string;
}

export const DISEASES = [
  '感冒',
  '发热',
  '咳嗽',
  '肠胃不适',
  '流感',
  '水痘',
  '手足口病',
  '腮腺炎',
  '结膜炎',
  '外伤',
  '过敏',
  '其他',
];

const ours = { school: 'primary', by: 'mother', child: '0/4' };
const theirs = { school: 'primary', by: 'parent', child: '0/1' };
const middle = { school: 'middle', by: 'parent', child: '1/2' };

export const LEAVES: LeaveSample[] = [
  {
    ...theirs,
    asked: 0,
    from: 1,
    disease: '发热',
    picture: '医院病历',
    cause: '昨晚开始发烧38.6度，医生建议在家休息一天',
  },
  { ...ours, child: '2/7', asked: -2, from: 3, cause: '参加区里的围棋比赛，上午比赛下午返校' },
  {
    ...ours,
    asked: -9,
    from: -6,
    state: 'REFUSED',
    remark: '当天有期中测试，请改到周五下午',
    cause: '去医院复查牙齿矫正',
  },
  { ...ours, asked: -20, from: -18, state: 'RETURN', cause: '回老家看望外婆' },
  {
    ...theirs,
    asked: -25,
    from: -22,
    state: 'CANCELED',
    remark: '家长来电，孩子已经好转，照常到校',
    disease: '感冒',
    cause: '流鼻涕，嗓子疼',
  },
  {
    ...ours,
    asked: -45,
    from: -44,
    days: 2,
    disease: '流感',
    picture: '甲流检测单',
    state: 'PASSED',
    cause: '甲流阳性，医生要求居家隔离',
    remark: '好好休息，返校时请带上复课证明',
  },
  { ...theirs, asked: -52, from: -51, state: 'PASSED', cause: '办理身份证，需要本人到场' },
  {
    ...ours,
    asked: -60,
    from: -60,
    disease: '肠胃不适',
    state: 'PASSED',
    cause: '早上呕吐两次，在家观察',
  },
  { ...theirs, asked: -68, from: -66, state: 'PASSED', remark: '注意安全', cause: '参加姐姐的婚礼' },
  { ...ours, asked: -75, from: -74, disease: '外伤', state: 'PASSED', cause: '脚踝扭伤，去医院拍片' },
  { ...theirs, asked: -83, from: -82, disease: '咳嗽', state: 'PASSED', cause: '夜里咳嗽厉害，去做雾化' },
  { ...ours, asked: -90, from: -88, state: 'PASSED', cause: '全家搬家，需要半天时间' },
  { ...theirs, asked: -97, from: -96, disease: '结膜炎', state: 'PASSED', cause: '眼睛红肿，怕传染同学' },
  { ...ours, asked: -104, from: -103, disease: '过敏', state: 'PASSED', cause: '吃海鲜后起疹子，去医院' },
  { ...theirs, asked: -111, from: -109, state: 'PASSED', cause: '参加市少年合唱团演出' },
  { ...ours, asked: -118, from: -117, disease: '感冒', state: 'PASSED', cause: '受凉，体温37.8度' },
  { ...middle, asked: -1, from: 2, cause: '参加市机器人竞赛' },
];
