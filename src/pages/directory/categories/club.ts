/*
 * Describes how clubs are counted, searched, summarised in a row and opened.
 */
import type { Category } from '../category';
import { formatTime } from '../../../core/texts/days';

export const CLUBS: Category = {
  page: 'League',
  permission: 'person.community:read',
  title: '校园社团信息',
  countLabel: '当前社团数量',
  unit: '个',
  icon: 'people-circle',
  countUrl: '/v1/app/community/getCommunityCount',
  listUrl: '/v1/app/community/getCommunityList',
  searchTitle: '查询社团信息',
  placeholder: '请输入社团名称',
  rowHeight: 94,
  summary: ({ logo, personCount = 0, manager = '', mobile = '', createTime }) => ({
    picture: logo,
    badge: `${personCount}人`,
    lines: [manager, `电话：${mobile}`],
    end: formatTime(createTime, 'yyyy/MM/dd'),
  }),
  // Passes the whole entry, because `ClubPage` shows its facts straight from `item` and loads only
  // the members by its id.
  open: (nav, item) => nav.push('LeagueDetailPage', { item }),
};
