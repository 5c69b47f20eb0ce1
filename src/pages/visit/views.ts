import type { Side } from './visit.service';

/** A button that changes or deletes the order after a confirmation. */
export interface OrderButton {
  text: string;
  question: string;
  /** The label of the "no" button. */
  cancel: string;
  /** Without a new status, the button deletes the order. */
  newStatus?: 1 | 4 | 6;
  right?: string;
}

/** The texts and buttons of the detail page for a visitor, a host or an inviter. */
export interface View {
  heading: string;
  side: Side;
  list: 'AccessManagementPage' | 'AccessStaffPage';
  /** The form that `repeat` opens. */
  form: 'AccessManagementAddPage' | 'AccessStaffAddPage';
  notesHeading?: string;
  notes?: Record<'valid' | 'arrived' | 'left' | 'expired', string>;
  hostHeading?: string;
  visitorHeading: string;
  createdLabel: string;
  /** The buttons by the status of the order. */
  buttons: Readonly<Record<number, readonly OrderButton[]>>;
  /** The button that repeats an expired order. */
  repeat?: { text: string; right: string };
}

const DELETE_BOOKING: OrderButton = {
  text: '删除预约记录',
  question: '确定要删除吗？',
  cancel: '考虑一下',
  right: 'accessPar:update',
};
const ANSWER = { cancel: '取消', right: 'accessStaf:update' };
const DELETE_INVITATION: OrderButton = {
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
    hostHeading: '被访人',
    visitorHeading: '您的信息',
    createdLabel: '申请预约',
    buttons: {
      0: [{ ...DELETE_BOOKING, text: '取消预约', question: '确认取消当前预约？', newStatus: 6 }],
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
    visitorHeading: '预约人信息',
    createdLabel: '申请预约',
    buttons: {
      0: [
        { ...ANSWER, text: '拒绝来访', question: '确认拒绝当前来访？', newStatus: 4 },
        { ...ANSWER, text: '同意来访', question: '确认同意来访？', newStatus: 1 },
      ],
      4: [{ text: '删除预约记录', question: '确认删除预约单？', cancel: '取消', right: 'accessStaf:delete' }],
    },
  },
  inviter: {
    heading: '邀请详情',
    side: 'host',
    list: 'AccessStaffPage',
    form: 'AccessStaffAddPage',
    notesHeading: '邀请来访',
    notes: {
      valid: '到访/签离时，访客需向门岗保安核验证件号或手机号',
      arrived: '访客已到访',
      left: '访客已经签离',
      expired: '访客未按预约的时间来访，预约已失效，\n您可以再次进行邀请',
    },
    hostHeading: '邀请人',
    visitorHeading: '访客信息',
    createdLabel: '发布邀请',
    buttons: {
      1: [{ text: '取消邀请', question: '确认取消当前邀请', cancel: '取消', newStatus: 6 }],
      3: [DELETE_INVITATION],
      4: [DELETE_INVITATION],
      5: [{ ...DELETE_INVITATION, text: '删除邀请单' }],
    },
    repeat: { text: '重新邀请', right: 'accessStaf:update' },
  },
} satisfies Record<string, View>;
