import type { Side } from './visit.service';

/** A button that changes or deletes the order after a confirmation. */
export interface Step {
  text: string;
  question: string;
  /** The label of the button that rejects the question. */
  cancel: string;
  /** The new status of the order. Without it, the order is deleted. */
  to?: 1 | 4 | 6;
  right?: string;
}

/** The texts and buttons of the detail page for one of the people involved. */
export interface View {
  heading: string;
  side: Side;
  /** The list that contains the order, and the form that repeats it. */
  list: 'AccessManagementPage' | 'AccessStaffPage';
  form: 'AccessManagementAddPage' | 'AccessStaffAddPage';
  /** The heading above the notes, and the notes that explain the status of the order. */
  title?: string;
  notes?: Record<'valid' | 'arrived' | 'left' | 'expired', string>;
  /** The headings of the host's and the visitor's data, and the label of the creation time. */
  host?: string;
  visitor: string;
  created: string;
  /** The buttons by the status of the order. */
  steps: Readonly<Record<number, readonly Step[]>>;
  /** The button that repeats an expired order. */
  repeat?: { text: string; right: string };
}

const DELETE_BOOKING: Step = {
  text: '删除预约记录',
  question: '确定要删除吗？',
  cancel: '考虑一下',
  right: 'accessPar:update',
};
const ANSWER = { cancel: '取消', right: 'accessStaf:update' };
const DELETE_INVITATION: Step = {
  text: '删除邀请记录',
  question: '确认删除邀请单？',
  cancel: '取消',
  right: 'accessStaf:delete',
};

export const VIEWS = {
  visitor: {
    heading: '来访预约',
    side: 'visitor',
    list: 'AccessManagementPage',
    form: 'AccessManagementAddPage',
    notes: {
      valid: '到访/签离时，请向门岗保安核验您的证件号或手机号',
      arrived: '您已到访',
      left: '您已经签离，欢迎下次来访。',
      expired: '您未按预约的时间来访，预约已失效，\n您可以再次进行预约。',
    },
    host: '被访人',
    visitor: '您的信息',
    created: '申请预约',
    steps: {
      0: [{ ...DELETE_BOOKING, text: '取消预约', question: '确认取消当前预约？', to: 6 }],
      4: [DELETE_BOOKING],
      5: [DELETE_BOOKING],
    },
    repeat: { text: '再次预约', right: 'accessPar:update' },
  },
  host: {
    heading: '访客预约',
    side: 'host',
    list: 'AccessStaffPage',
    form: 'AccessStaffAddPage',
    visitor: '预约人信息',
    created: '申请预约',
    steps: {
      0: [
        { ...ANSWER, text: '拒绝来访', question: '确认拒绝当前来访？', to: 4 },
        { ...ANSWER, text: '同意来访', question: '确认同意来访？', to: 1 },
      ],
      4: [{ text: '删除预约记录', question: '确认删除预约单？', cancel: '取消', right: 'accessStaf:delete' }],
    },
  },
  inviter: {
    heading: '邀请详情',
    side: 'host',
    list: 'AccessStaffPage',
    form: 'AccessStaffAddPage',
    title: '邀请来访',
    notes: {
      valid: '到访/签离时，访客需向门岗保安核验证件号或手机号',
      arrived: '访客已到访',
      left: '访客已经签离',
      expired: '访客未按预约的时间来访，预约已失效，\n您可以再次进行邀请',
    },
    host: '邀请人',
    visitor: '访客信息',
    created: '发布邀请',
    steps: {
      1: [{ text: '取消邀请', question: '确认取消当前邀请', cancel: '取消', to: 6 }],
      3: [DELETE_INVITATION],
      4: [DELETE_INVITATION],
      5: [{ ...DELETE_INVITATION, text: '删除邀请单' }],
    },
    repeat: { text: '重新邀请', right: 'accessStaf:update' },
  },
} satisfies Record<string, View>;
