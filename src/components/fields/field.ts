import { formatDate } from '@angular/common';
import { computed } from '@angular/core';
import { getMediaType } from '../../core/device/media-kinds';
import type { PageName } from '../../core/navigation/nav.service';
import type { PickedDevice, Place } from '../../core/school/equipment.service';
import { parseList } from '../../core/texts/loose';
import { Constants } from '../../core/texts/state-labels';
import { NAMELESS, getSuffix, sameId, valiMobile, withoutPartialCode } from '../../core/texts/texts';
import { fixTime, fixTimeArea, mToMs, toPicker, type PickerTime } from '../../core/texts/times';
import type { Loaded } from '../page/loaded';
import { toSelection, type PersonSelection } from '../pickers/person-picker.component';
import type { VoiceNote } from '../voice/audio-record.component';
import type { Choice } from './choices.component';
import type { Draft } from './draft';

/*
 * One function for each kind of field. The same list of fields serves the form, the details and the history of a
 * record.
 * - `start`: the initial value
 * - `send`: the value in the request
 * - `textOf`: the text for the details and the history
 * - `missing`: the message for an empty field; without it, the field is optional
 * - `wrong`: returns the message for an invalid value
 */

/** The data for the initial values of a form. */
export interface Start {
  phone?: string;
  area?: Place;
  equipment?: PickedDevice;
  /** Earlier input, or the stored record to edit. */
  record?: RecordData;
}

/** A record as a service sends or receives it. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type RecordData = Record<string, any>;

const MAX_MONEY = 9_999_999_999;
const NONE = '无';
const noText: (record: RecordData) => string | undefined = () => undefined;
const textOrNone = (value: unknown): string => `${value ?? ''}` || NONE;

export const text = (key: string, label: string, placeholder: string, missing?: string, max = 100) => ({
  control: 'text' as const,
  key,
  label,
  placeholder,
  missing,
  max,
  start: ({ record }: Start): string | undefined => record?.[key],
  send: (value: string | undefined) => value,
  textOf: (record: RecordData): string | undefined => textOrNone(record[key]),
});

/** A text or number in one line. `defaultValue` is the value until the user types something. */
export const line = (
  key: string,
  label: string,
  placeholder: string,
  missing = '',
  more: {
    /** The kind of input. "code" is for ID numbers with letters. */
    keys?: 'text' | 'code' | 'tel' | 'numeric' | 'decimal';
    max?: number;
    /** An explanation, shown by the "?" button. */
    tip?: string;
    defaultValue?: () => string;
    wrong?: (value: string | undefined, draft: Draft) => string;
  } = {},
) => ({
  control: 'line' as const,
  key,
  label,
  placeholder,
  missing,
  keys: 'text' as const,
  max: 100,
  tip: '',
  defaultValue: () => '',
  wrong: () => '',
  ...more,
  start: ({ record }: Start): string | undefined => record?.[key],
  send(value: string | undefined): string {
    const entered = value ?? this.defaultValue();
    return this.keys === 'tel' ? withoutPartialCode(entered) : entered;
  },
  textOf: (record: RecordData): string | undefined => textOrNone(record[key]),
});

export const phone = (key: string, label: string) => ({
  control: 'phone' as const,
  key,
  label,
  keys: 'tel' as const,
  max: 11,
  start: ({ phone = '' }: Start) => phone,
  wrong: (value: string) => (value && !valiMobile(value) ? '请输入正确的手机号' : ''),
  send: withoutPartialCode,
  textOf: noText,
});

export const money = (key: string, label: string) => ({
  control: 'money' as const,
  key,
  label,
  start: () => '',
  wrong: (value: string) => (Number(value) > MAX_MONEY ? '金额超出范围' : ''),
  send: (value: string) => (value ? Number(value) : undefined),
  textOf: (record: RecordData): string | undefined => (record[key] == null ? undefined : `${record[key]}元`),
});

/** One of several choices: radio buttons, or an action sheet if there is a `placeholder`. */
const oneOf = (
  key: string,
  label: string,
  choices: () => readonly Choice<string>[],
  more: { missing?: string; placeholder?: string; none?: string; list?: Loaded<unknown> } = {},
) => ({
  control: 'choice' as const,
  key,
  label,
  choices,
  ...more,
  send: (value: string): string | undefined => value,
});

export const choice = (key: string, label: string, labels: Record<string, string>, missing: string) => ({
  ...oneOf(key, label, () => Object.entries(labels), { missing, placeholder: '请选择' }),
  start: () => '',
  textOf: (record: RecordData): string | undefined => labels[record[key]],
});

/** One of a few codes, initially the first. Stored records show the text in `Constants` instead of `labels`. */
export const radioChoice = (key: string, label: string, labels: Record<string, string>) => {
  const choices = Object.entries(labels);
  return {
    ...oneOf(key, label, () => choices),
    start: ({ record }: Start): string => record?.[key] || (choices[0]?.[0] ?? ''),
    textOf: (record: RecordData): string | undefined => Constants[record[key]],
  };
};

export interface Option {
  id: string;
  name?: string;
}

/** One item of a loaded list. */
export const choiceFromList = (
  key: string,
  label: string,
  list: Loaded<readonly Option[]>,
  texts: { missing: string; placeholder?: string; none?: string },
) => {
  // Services send ids as numbers or as strings.
  const choices = computed(() => (list.data() ?? []).map(({ id, name }) => [`${id}`, name || NAMELESS] as const));
  return {
    ...oneOf(key, label, choices, { ...texts, list }),
    start: ({ record }: Start): string => `${record?.[key] ?? ''}`,
    /** Returns undefined for an item that is no longer in the list. */
    send: (value: string) => (choices().some(([one]) => one === value) ? value : undefined),
    textOf: noText,
  };
};

/** One item of a loaded list. In a new record, the first item is the default. */
export const category = (key: string, label: string, list: Loaded<readonly Option[]>, missing: string) => ({
  ...oneOf(key, label, () => (list.data() ?? []).map(({ id, name }) => [id, name || NAMELESS] as const), {
    missing,
    placeholder: '请选择',
    list,
  }),
  start: ({ record }: Start): string => record?.[key] ?? '',
  send: (value: string, { record }: Start) => value || (record ? undefined : list.data()?.[0]?.id),
  textOf: (record: RecordData): string | undefined => list.data()?.find(({ id }) => sameId(id, record[key]))?.name,
});

/** One item, chosen on `page`. */
export const choiceFromPage = (key: string, label: string, page: PageName, missing: string) => ({
  control: 'named' as const,
  key,
  label,
  page,
  missing,
  start: (): Option | undefined => undefined,
  send: (value: Option | undefined) => value?.id,
  textOf: noText,
});

/** A read-only text that isn't sent. */
export const readOnlyText = (label: string, value: () => string) => ({
  control: 'fact' as const,
  key: label,
  label,
  value,
  start: () => undefined,
  send: () => undefined,
  textOf: noText,
});

/**
 * Up to ten persons, chosen on the page `picker`. `role` is a key of `ROLES` or `BULLYING_ROLES` in
 * `user-select.page.ts`. `names` is the key under which stored records contain the persons.
 */
export const persons = (
  key: string,
  names: string,
  label: string,
  role: number,
  missing?: string,
  picker: 'UserSelectPage' | 'bullyingUserPage' = 'UserSelectPage',
) => ({
  control: 'persons' as const,
  key,
  names,
  label,
  role,
  missing,
  picker,
  /** Whether the detail page has buttons for calling the persons. */
  calls: false,
  start: () => toSelection(undefined),
  send: ({ ids }: PersonSelection) => ids.join(',') || null,
  textOf: (record: RecordData): string | undefined =>
    parseList<{ name: string }>(record[names])
      .map(({ name }) => name)
      .join('、') || NONE,
});

/**
 * The topics of a safety record. Records store all names in one text, joined by "、". A name can itself contain "、", so
 * splitting this text can give wrong names. The last topic gets the rest, so that no text is lost.
 */
export const topics = (key: string, names: string, label: string, missing: string) => ({
  control: 'topics' as const,
  key,
  label,
  missing,
  start({ record }: Start): readonly Option[] {
    const ids = `${record?.[key] ?? ''}`.split(',').filter(Boolean);
    const parts = `${record?.[names] ?? ''}`.split('、');
    const last = ids.length - 1;
    return ids.map((id, index) => ({ id, name: parts.slice(index, index < last ? index + 1 : undefined).join('、') }));
  },
  send: (value: readonly Option[]) => value.map(({ id }) => id).join(','),
  textOf: (record: RecordData): string | undefined => record[names],
});

/** A date with time, sent as an ISO string. */
export const dateTime = (key: string, label: string, missing: string, defaultValue = (): PickerTime => '') => ({
  control: 'dateTime' as const,
  key,
  label,
  missing,
  kind: 'datetime-local' as 'datetime-local' | 'date' | 'month',
  required: false,
  format: '',
  placeholder: '请选择',
  start: ({ record }: Start): PickerTime => record?.[key] ?? defaultValue(),
  send: (value: PickerTime) => value && fixTimeArea(value),
  textOf: (record: RecordData): string | undefined => record[key] && formatDate(record[key], 'yyyy/MM/dd HH:mm', 'en'),
});

/** A deadline, initially 18:00 in three days. */
export const deadline = (key: string, label: string, missing: string) =>
  dateTime(key, label, missing, () => {
    const time = new Date();
    time.setDate(time.getDate() + 3);
    return toPicker(time.setHours(18, 0, 0));
  });

/** A date with time, sent in epoch seconds. */
export const dateTimeInSeconds = (key: string, label: string, missing: string) => ({
  ...dateTime(key, label, missing),
  format: 'yyyy年MM月dd日 HH:mm',
  placeholder: '请选择日期',
  start: ({ record }: Start): PickerTime => {
    // Services can send 0 or "0" for a missing time.
    const time = mToMs(record?.[key]);
    return time ? toPicker(time) : '';
  },
  send: (value: PickerTime) => (value ? fixTime(value) : undefined),
  textOf: (record: RecordData): string | undefined => timeInWords(mToMs(record[key])),
});

export const period = (name: string) => {
  const start = dateTimeInSeconds('startTime', `${name}开始时间`, '请选择开始时间');
  const minute = (time: PickerTime) => time.slice(0, 16);
  const end = {
    ...dateTimeInSeconds('endTime', `${name}结束时间`, '请选择结束时间'),
    wrong: (value: PickerTime, draft: Draft) =>
      minute(value) < minute(draft.of(start)()) ? '开始时间不能大于结束时间' : '',
  };
  return [start, end] as const;
};

/** A day or a month, initially the current one. The field can't be cleared. */
export const day = (key: string, label: string, kind: 'date' | 'month' = 'date') => ({
  ...dateTime(key, label, '', toPicker),
  kind,
  required: true,
  format: kind === 'month' ? 'yyyy年MM月' : '',
  send: (value: PickerTime) => value.slice(0, kind === 'month' ? 7 : 10),
  textOf: (record: RecordData): string | undefined =>
    record[key] && formatDate(record[key], kind === 'month' ? 'yyyy年MM月' : 'yyyy/MM/dd', 'en'),
});

/** Formats a time that is given in epoch milliseconds. */
export const timeInWords = (time: number | undefined): string | undefined =>
  time ? formatDate(time, 'yyyy年MM月dd日 HH:mm', 'en') : undefined;

export const media = (key: string, label: string, max = 6, allowVideo = true) => ({
  control: 'media' as const,
  key,
  label,
  max,
  allowVideo,
  /** Whether to treat every URL as a picture or video, even without a known suffix. */
  assumeMedia: false as boolean,
  start: ({ record }: Start): readonly string[] => parseList(record?.[key]),
  send: (value: readonly string[]) => value.join(',') || undefined,
  textOf: (record: RecordData): string | undefined => record[key],
});

/** A file of a record. New files have an empty `id`. */
export interface Attachment {
  id: number | string;
  fileName: string;
  fileUrl: string;
  domain?: string;
}

/** Photos, videos and documents in one list. */
export const attachments = (key: string, label: string, max = 9) => ({
  control: 'attachments' as const,
  key,
  label,
  max,
  start: ({ record }: Start): readonly Attachment[] =>
    parseList<Attachment>(record?.[key]).filter(({ fileUrl }) => fileUrl),
  /** Names new files "附件1.jpg" and so on, and puts documents last. */
  send: (value: readonly Attachment[]) =>
    value
      .map(({ domain, ...file }, index) => ({
        ...file,
        fileName: file.fileName || `附件${index + 1}.${getSuffix(file.fileUrl)}`,
      }))
      .sort((a, b) => Number(!getMediaType(a.fileUrl)) - Number(!getMediaType(b.fileUrl))),
  textOf: noText,
});

export const voice = (key: string, label: string) => ({
  control: 'voice' as const,
  key,
  label,
  start: (): VoiceNote | undefined => undefined,
  send: (value: VoiceNote | undefined) => value?.url ?? null,
  textOf: noText,
});

/** Areas of the school, or a `single` one. */
export const areas = (key: string, label: string, missing: string, single = false) => ({
  control: 'areas' as const,
  key,
  label,
  missing,
  single,
  start: ({ area }: Start): readonly Place[] => (area ? [area] : []),
  send: (value: readonly Place[]) => value.map(({ id }) => id),
  places: (value: readonly Place[]) => value,
  textOf: noText,
});

/** One device, chosen on `EquipmentSelectListPage`. `among` contains parameters for that page. */
export const device = (
  key: string,
  label: string,
  missing: string,
  among: { type?: string; isAll?: boolean } = {},
) => ({
  control: 'device' as const,
  key,
  label,
  missing,
  among,
  start: ({ equipment }: Start) => equipment,
  send: (value: PickedDevice | undefined) => value?.id,
  places: (value: PickedDevice | undefined, { area }: Start): readonly Place[] =>
    [value?.area ?? area].filter((place) => place !== undefined),
  textOf: noText,
});

/** Shows what to check in the areas of the record. */
export const checks = (label: string) => ({
  control: 'checks' as const,
  key: 'checks',
  label,
  start: () => undefined,
  send: () => undefined,
  textOf: noText,
});

/** A value that the form sends, but doesn't show. */
export const hiddenField = (key: string, send = (value: unknown): RecordData[string] => value) => ({
  control: 'hidden' as const,
  key,
  label: key,
  send,
  start: ({ record }: Start): unknown => record?.[key],
  textOf: noText,
});

export type Field =
  | ReturnType<
      | typeof text
      | typeof line
      | typeof phone
      | typeof money
      | typeof choice
      | typeof radioChoice
      | typeof choiceFromList
      | typeof readOnlyText
      | typeof persons
      | typeof dateTime
      | typeof media
      | typeof voice
      | typeof choiceFromPage
      | typeof areas
      | typeof device
      | typeof checks
      | typeof category
      | typeof topics
      | typeof attachments
      | typeof hiddenField
    >
  | ReturnType<typeof period>[number];
