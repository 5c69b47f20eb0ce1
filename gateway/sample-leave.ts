/** A sample request for leave. The first one in `LEAVES` gets the id "leave-1", and so on. */
export interface LeaveSample {
  school: string;
  /** The parent who made the request. */
  by: string;
  /** The class index and seat of the pupil: "0/1" is the first pupil of the first class. */
  child: string;
  /** The day of the request: 0 is today, -1 is yesterday. */
  requestDay: number;
  /** The first day of the leave, counted from today. */
  firstDay: number;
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

const mother = { school: 'primary', by: 'mother', child: '0/4' };
const parent = { school: 'primary', by: 'parent', child: '0/1' };
const middleSchoolParent = { school: 'middle', by: 'parent', child: '1/2' };

export const LEAVES: LeaveSample[] = [
  {
    ...parent,
    requestDay: 0,
    firstDay: 1,
    disease: '发热',
    picture: '医院病历',
    cause: '昨晚开始发烧38.6度，医生建议在家休息一天',
  },
  { ...mother, child: '2/7', requestDay: -2, firstDay: 3, cause: '参加区里的围棋比赛，上午比赛下午返校' },
  {
    ...mother,
    requestDay: -9,
    firstDay: -6,
    state: 'REFUSED',
    remark: '当天有期中测试，请改到周五下午',
    cause: '去医院复查牙齿矫正',
  },
  { ...mother, requestDay: -20, firstDay: -18, state: 'RETURN', cause: '回老家看望外婆' },
  {
    ...parent,
    requestDay: -25,
    firstDay: -22,
    state: 'CANCELED',
    remark: '家长来电，孩子已经好转，照常到校',
    disease: '感冒',
    cause: '流鼻涕，嗓子疼',
  },
  {
    ...mother,
    requestDay: -45,
    firstDay: -44,
    days: 2,
    disease: '流感',
    picture: '甲流检测单',
    state: 'PASSED',
    cause: '甲流阳性，医生要求居家隔离',
    remark: '好好休息，返校时请带上复课证明',
  },
  { ...parent, requestDay: -52, firstDay: -51, state: 'PASSED', cause: '办理身份证，需要本人到场' },
  {
    ...mother,
    requestDay: -60,
    firstDay: -60,
    disease: '肠胃不适',
    state: 'PASSED',
    cause: '早上呕吐两次，在家观察',
  },
  { ...parent, requestDay: -68, firstDay: -66, state: 'PASSED', remark: '注意安全', cause: '参加姐姐的婚礼' },
  { ...mother, requestDay: -75, firstDay: -74, disease: '外伤', state: 'PASSED', cause: '脚踝扭伤，去医院拍片' },
  { ...parent, requestDay: -83, firstDay: -82, disease: '咳嗽', state: 'PASSED', cause: '夜里咳嗽厉害，去做雾化' },
  { ...mother, requestDay: -90, firstDay: -88, state: 'PASSED', cause: '全家搬家，需要半天时间' },
  { ...parent, requestDay: -97, firstDay: -96, disease: '结膜炎', state: 'PASSED', cause: '眼睛红肿，怕传染同学' },
  { ...mother, requestDay: -104, firstDay: -103, disease: '过敏', state: 'PASSED', cause: '吃海鲜后起疹子，去医院' },
  { ...parent, requestDay: -111, firstDay: -109, state: 'PASSED', cause: '参加市少年合唱团演出' },
  { ...mother, requestDay: -118, firstDay: -117, disease: '感冒', state: 'PASSED', cause: '受凉，体温37.8度' },
  { ...middleSchoolParent, requestDay: -1, firstDay: 2, cause: '参加市机器人竞赛' },
];
