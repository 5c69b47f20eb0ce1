/*
 * Describes temporary residents for the search list and for the detail page. The row and the page
 * translate the job position with the same code table, so both show the same word for a code.
 */
import { colourWord } from '../../../components/records/coloured-text.component';
import { EDUCATION, USER_JOBPOSITION, labelOf } from '../../../core/texts/code-tables';
import type { Category, PersonKind } from '../category';
import { maskedNumber } from '../values';

/** People who live or work at the school temporarily, such as construction workers. */
export const RESIDENTS: Category = {
  page: 'Stayed',
  permission: 'person.temporary:read',
  title: '校内暂住人员信息',
  countLabel: '当前校内暂住',
  unit: '人',
  icon: 'people-circle',
  listUrl: '/v1/app/school/getTemporaryList',
  searchTitle: '查询暂住人员信息',
  placeholder: '请输入暂住人员姓名',
  // The result of the police check can need several lines.
  rowHeight: 0,
  // The third line is an array of pieces, not a string, so `EntryRow` draws it as coloured text.
  // The label comes first as a piece without a colour, and the pieces from `colourWord` follow it,
  // with the given word in red.
  summary: ({ photo, mobile = '', jobPosition, politicalReview }) => ({
    picture: photo,
    lines: [
      `电话：${mobile}`,
      labelOf(USER_JOBPOSITION, jobPosition),
      [{ text: '政审情况：' }, ...colourWord(politicalReview, '有犯罪前科', 'red')],
    ],
  }),
  open: (nav, { id }) => nav.push('StayedDetailPage', { id }),
};

export const RESIDENT: PersonKind = {
  title: '暂住人员信息详情',
  url: '/v1/app/school/getTemporaryById/',
  // The check result is passed as it came, without the red word, since the value of a `Fact` is a
  // plain string.
  sections: (person) => [
    {
      title: '基础资料',
      facts: [
        ['证件号：', maskedNumber(person.cardNum)],
        ['学历：', labelOf(EDUCATION, person.education)],
        ['籍贯：', person.nativePlace],
        ['主要工作岗位：', labelOf(USER_JOBPOSITION, person.jobPosition)],
        ['从事职业：', person.job],
        ['公安机关政审情况：', person.politicalReview],
        ['联系电话：', person.mobile, 'phone'],
      ],
    },
  ],
};
