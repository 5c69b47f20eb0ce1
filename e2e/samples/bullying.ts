/**
 * Gives sample parameters for the bullying pages, keyed by page name. The edit and history samples
 * share this record: the edit page gets a copy whose `state` is replaced by CREATED, while the
 * history page gets the COMPLETED record itself.
 */
const report = {
  id: 'bullying-4',
  state: 'COMPLETED',
  domain: 'primary',
  description: '孩子的作业本被同班同学撕掉',
  regionId: 'primary-area-16',
  regionName: '图书馆',
  images: '',
  voidUrl: null,
  voidTime: '',
  mobile: '13800000006',
  createBy: 'primary-parent',
  updateBy: '沈雅琴',
  createTime: 1791162000,
};

export const bullying: Record<string, object> = {
  BullyingAddPage: { area: { id: 'primary-area-4', name: '102教室' } },
  BullyingEditPage: { data: { ...report, state: 'CREATED' } },
  BullyingDetailPage: { id: 'bullying-4', manage: true },
  BullyingHistoryPage: { data: report },
  BullyingSearchPage: { canExport: true },
  bullyingUserPage: { type: 1 },
};

/** Reporters see other states than users who handle reports. */
export const parent: Record<string, object> = {
  BullyingPage: {},
  BullyingDetailPage: { id: 'bullying-1' },
};
