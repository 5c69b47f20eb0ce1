/*
 * Describes the lists of visits as data, so that one page can show them all. Each list names the
 * user's side and its tabs, and each tab brings its filters and a `load` function that turns a
 * filter's status and a page number into a service call.
 */
import type { Side, VisitPages, VisitService } from './visit.service';

interface Filter {
  label: string;
  /** The `visitorStatus` of the visits; empty for all visits. */
  status: number | '';
}

interface Tab {
  /**
   * Can be missing if the list has a single tab, because the tab bar is then hidden.
   */
  label?: string;
  /**
   * Must not be empty: the list page selects the first filter at the start. A single filter
   * applies without being shown.
   */
  filters: readonly Filter[];
  load: (service: VisitService, status: Filter['status'], page: number) => Promise<VisitPages>;
  detail: 'AccessManagementDetailPage' | 'AccessStaffDetailPage' | 'AccessInviteDetailPage';
  add?: { label: string; right: string; page: 'AccessManagementAddPage' | 'AccessStaffAddPage' };
}

export interface List {
  heading: string;
  /** Whether the user is the visitor or the host. Rows show the other person. */
  side: Side;
  /**
   * If missing, the list loads without a check of permissions.
   */
  right?: string;
  tabs: readonly Tab[];
}

const EXPIRED: Filter = { label: '已过期', status: 5 };
/**
 * Here 0 is a real status, unlike the empty text in `ALL`, so a test for truthiness would confuse
 * the two.
 */
const WAITING: Filter = { label: '待回复', status: 0 };
const ALL: Filter = { label: '所有预约', status: '' };

/**
 * `satisfies` checks the entries but keeps their exact keys, from which the list page derives the
 * type of `kind`.
 */
export const LISTS = {
  own: {
    heading: '来访预约',
    side: 'visitor',
    right: 'accessPar:read',
    tabs: [
      {
        filters: [{ label: '全部', status: '' }, { label: '已回复', status: 1 }, EXPIRED],
        load: (service, status, page) => service.booked(status, page),
        detail: 'AccessManagementDetailPage',
        add: { label: '来访预约', right: 'accessPar:create', page: 'AccessManagementAddPage' },
      },
    ],
  },
  staff: {
    heading: '预约管理',
    side: 'host',
    right: 'accessStaf:read',
    tabs: [
      {
        label: '访客预约',
        filters: [ALL, WAITING, { label: '已回复', status: 1 }, EXPIRED],
        load: (service, status, page) => service.received('selfOrder', status, page),
        detail: 'AccessStaffDetailPage',
      },
      {
        label: '我邀请的',
        filters: [ALL, EXPIRED, { label: '已取消', status: 6 }],
        load: (service, status, page) => service.received('invitation', status, page),
        detail: 'AccessInviteDetailPage',
        add: { label: '新建邀请', right: 'accessStaf:create', page: 'AccessStaffAddPage' },
      },
    ],
  },
  todo: {
    heading: '预约管理',
    side: 'host',
    tabs: [
      {
        filters: [WAITING],
        // Ignores the status, because this call takes only the page number.
        load: (service, _, page) => service.unanswered(page),
        detail: 'AccessStaffDetailPage',
      },
    ],
  },
} satisfies Record<string, List>;
