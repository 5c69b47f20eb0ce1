/*
 * Builds the fields of the form for a visit, for the visitor's own booking or for a host's guest.
 * The two differ only in their texts, which `whose` selects; the checks are the same. The order of
 * the fields matters beyond the layout, since a draft checked in order reports the first problem
 * it meets.
 */
import { dateTimeInSeconds, line, radioChoice, text, type Field } from '../../components/fields/field';
import { IDRegular, valiMobile } from '../../core/texts/texts';
import { fixTime, type PickerTime } from '../../core/texts/times';

type FieldTexts = readonly [placeholder: string, missing: string, wrong: string];

/** `own` is for visitors, `guest` for hosts who invite a guest. */
const TEXTS = {
  own: {
    name: ['请输入您的姓名', '请输入您的姓名', '姓名最少两个字'],
    mobile: ['请输入您的手机号码', '请输入您的手机号码', '您的手机号码有误'],
    idCard: ['请输入您的身份证号码', '请输入您的身份证号码', '您的身份证号码有误'],
    tip: '在您到访时，出示的相关证件与预约时填写的证件号一致时，才能进行访问',
    plate: '如驾车请输入您的车牌号',
    reason: '请输入您的来访事由',
  },
  guest: {
    name: ['请输入访客姓名', '请输入访客的姓名', '访客姓名最少两个字'],
    mobile: ['请输入访客手机号码', '请输入访客的手机号码', '您输入的手机号码有误'],
    idCard: ['请输入访客身份证号码', '请输入访客的身份证号码', '访客的身份证号码有误'],
    tip: '身份证信息仅用于到访人员信息的核对',
    plate: '如驾车请输入车牌号',
    reason: '请输入来访事由',
  },
} as const;

/** One minute less than the message says, because date pickers drop the seconds. */
const MIN_NOTICE_MS = 4 * 60_000;

/** Starts empty, because the time of a repeated order has passed. */
const visitTime = {
  ...dateTimeInSeconds('orderTime', '到访时间', '请选择到访时间'),
  format: '',
  placeholder: '请选择',
  // Ignores the stored record, so a repeated order can't bring its old time along.
  start: (): PickerTime => '',
  wrong: (time: PickerTime) =>
    fixTime(time) * 1000 < Date.now() + MIN_NOTICE_MS ? '到访时间有误，最早预约5分钟后到访' : '',
};

/**
 * Makes a line with a rule of its own. A value that isn't set is tested as an empty string, and
 * `wrong` comes after `more`, so it can't be replaced from there.
 */
const checkedLine = (
  key: string,
  label: string,
  [placeholder, missing, wrong]: FieldTexts,
  isValid: (value: string) => boolean,
  more: Parameters<typeof line>[4],
) => line(key, label, placeholder, missing, { ...more, wrong: (value = '') => (isValid(value) ? '' : wrong) });

export function visitorFields(whose: keyof typeof TEXTS): readonly Field[] {
  const { name, mobile, idCard, tip, plate, reason } = TEXTS[whose];
  return [
    checkedLine('name', '姓名', name, ({ length }) => length >= 2, { max: 16 }),
    radioChoice('sex', '性别', { 男: '男', 女: '女' }),
    checkedLine('mobile', '手机号', mobile, valiMobile, { keys: 'tel', max: 11 }),
    checkedLine('idCard', '证件号', idCard, (value) => IDRegular.test(value), { keys: 'code', max: 18, tip }),
    visitTime,
    line('followNumber', '随访人数', '如有随访人请填写人数', '', {
      keys: 'numeric',
      max: 3,
      // Three digits allow up to 999, hence the check: 100 passes, 101 doesn't. An empty entry
      // counts as 0 and passes, as the field is optional.
      wrong: (value) => (Number(value) > 100 ? '随访人数不能超过100' : ''),
    }),
    line('licensePlate', '车牌号', plate, '', { max: 7 }),
    text('reason', '来访事由', reason, '请输入来访事由', 50),
  ];
}
