/**
 * Gives sample parameters for the app selection, a notification and a user's tasks. The three task
 * records start from `report` and add their own fields after the spread, so these win.
 */
const area = { id: 'primary-area-3', name: '101教室', codeSupport: 'danger,equipment,patrol,dispute,bullying' };
/**
 * The bullying record replaces `createTime` with 1791162000, which is 1791162000000 / 1000: the
 * same moment in seconds instead of milliseconds.
 */
const report = { showCreateName: '林晓燕', showAreaName: area.name, images: '', createTime: 1791162000000 };

export const message: Record<string, object> = {
  AppSelectPage: { area },
  NotificationDetailPage: { id: 'notice-1' },
  UserTaskPage: {
    data: {
      area,
      list: [
        {
          ...report,
          id: 'danger-1',
          showType: '隐患上报',
          showTypeId: 'danger',
          state: 'CREATED',
          description: '窗户插销损坏，学生可以把窗户全部推开',
        },
        {
          ...report,
          id: 'patrol-1',
          showType: '安全巡查',
          showTypeId: 'patrol',
          state: 'NEW',
          description: '教室日巡查',
        },
        {
          ...report,
          id: 'bullying-1',
          showType: '欺凌上报',
          showTypeId: 'bullying',
          state: 'ASSIGNED',
          description: '课间有同学被起绰号',
          createTime: 1791162000,
          showAreaName: '',
        },
      ],
    },
  },
};
