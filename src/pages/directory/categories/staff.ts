/*
 * Describes staff members for the search list and for the detail page. Codes such as the staff
 * type are turned into words by `labelOf` in both places, from the same tables, so a row and the
 * page opened from it agree.
 */
import { JOB_STATE, NATIONAL, POLITICAL_ASPECTS_EXT, STAFF_TYPE, labelOf } from '../../../core/texts/code-tables';
import { formatTime } from '../../../core/texts/days';
import type { Category, PersonKind } from '../category';
import { ageOf, maskedNumber } from '../values';

export const STAFF: Category = {
  page: 'Staff',
  permission: 'person.staff:read',
  title: '教职工信息',
  countLabel: '当前在录教职工人数',
  unit: '人',
  icon: 'briefcase',
  listUrl: '/v1/app/school/getStaffList',
  searchTitle: '查询教职工信息',
  placeholder: '请输入教职工姓名',
  rowHeight: 94,
  // The default for `mobile` keeps "undefined" out of the text: without a number, the line is just
  // the label "电话：".
  summary: ({ photo, staffType, mobile = '', jobState }) => ({
    picture: photo,
    lines: [labelOf(STAFF_TYPE, staffType), `电话：${mobile}`],
    end: labelOf(JOB_STATE, jobState),
  }),
  // Only the id goes along, as the detail page can load the person with it from the `url` of
  // `STAFF_MEMBER`.
  open: (nav, { id }) => nav.push('StaffDetailPage', { id }),
};

export const STAFF_MEMBER: PersonKind = {
  title: '教职工信息详情',
  url: '/v1/app/school/getStaffById/',
  // The age is worked out from the birthday, so it isn't a field of `Entry`.
  linesUnderName: ({ national, birthday }) => [labelOf(NATIONAL, national), `${ageOf(birthday)}岁`],
  sections: (member) => [
    {
      title: '教职工基础资料',
      facts: [
        ['出生年月：', formatTime(member.birthday, 'yyyy-MM-dd')],
        ['证件号：', maskedNumber(member.cardNum)],
        ['户口所在地：', member.locationOfAccount],
        ['政治面貌：', labelOf(POLITICAL_ASPECTS_EXT, member.politicalAspects)],
        ['联系电话：', member.mobile, 'phone'],
      ],
    },
    {
      title: '在校职务资料',
      facts: [
        ['入职本校日期：', formatTime(member.entranceTime, 'yyyy年MM月dd日')],
        ['教职工类别：', labelOf(STAFF_TYPE, member.staffType)],
        ['在岗情况：', labelOf(JOB_STATE, member.jobState)],
      ],
    },
  ],
};
