/*
 * Describes parents twice: as a searchable category with rows, and as a kind of person whose facts
 * fill a detail page.
 */
import type { Category, PersonKind } from '../category';
import { maskedNumber } from '../values';

export const PARENTS: Category = {
  page: 'Parent',
  permission: 'person.patriarch:read',
  title: '家长信息',
  countLabel: '当前在录家长人数',
  unit: '人',
  icon: 'people',
  listUrl: '/v1/app/school/getPatriarchList',
  searchTitle: '查询家长信息',
  placeholder: '请输入家长姓名',
  rowHeight: 76,
  // One line, against the two of a student, which goes with the lower `rowHeight` of 76 instead of
  // 94.
  summary: ({ photo, mobile = '' }) => ({ picture: photo, lines: [`电话：${mobile}`] }),
  // Hands over the whole entry as `data`, unlike students, staff and residents, which pass only
  // the `id`.
  open: (nav, data) => nav.push('ParentDetailPage', { data }),
};

export const PARENT: PersonKind = {
  title: '家长信息详情',
  url: '/v1/app/school/getPatriarchById/',
  sections: ({ mobile, cardNum, workUnit }) => [
    {
      title: '家长个人资料',
      facts: [
        ['联系电话：', mobile, 'phone'],
        ['证件号：', maskedNumber(cardNum)],
        ['工作单位：', workUnit],
      ],
    },
  ],
};
