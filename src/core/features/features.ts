import type { PageName } from '../navigation/nav.service';
import type { Role } from '../profile.service';
import type { SearchQuery } from '../requests/api.service';
import type { RecordApp } from '../requests/record-changes';
import type { ApiKey } from '../setting.service';

/** Ids of the apps in `FEATURES`. */
export type AppBundleId = RecordApp | 'leave' | 'childAtt' | 'accessPar' | 'alarmNotify';

/** Arguments of `NavService.pushNamed`. */
export type PageCall = readonly [name: PageName, params: Record<string, unknown>];

/** A POST to the service `module`, or a GET to the service `business`. `''` stands for the business platform itself. */
export type FeatureRequest =
  { module: ApiKey; url: string; args?: SearchQuery } | { business: ApiKey | ''; url: string };

/**
 * Search arguments for all open records of the user's schools. `state` must contain every open state: if one is
 * missing, services return only the user's to-dos. The result contains the records of all areas and devices, so callers
 * must filter it.
 */
export const OPEN_RECORDS = {
  page: 0,
  size: 2000,
  sort: 'updateTime DESC',
  state: 'CREATED,PROCESSING,ASSIGNED,RESOLVED',
  filters: [{ name: 'state', op: 'in' as const, value: ['CREATED', 'PROCESSING', 'ASSIGNED', 'RESOLVED'] }],
};

/** The open to-dos of a feature, as the to-do tab shows them. */
export interface TodoSummary {
  totalNum: number;
  totalState?: string;
  totalMessage?: string;
  /** The same fields for quick to-dos: the user may submit all their remaining stages together. */
  quickNum?: number;
  quickState?: string;
  quickMessage?: string;
}

/** The numeric fields that replies to count requests can have. Some services send them as texts. */
export const COUNTS = ['totalNum', 'quickNum', 'RETURN', 'JOIN', 'WAIT', 'dispatchCount', 'resolveCount'] as const;
type Counts = Partial<
  Record<(typeof COUNTS)[number], number> & Record<'message' | 'status' | 'totalState' | 'totalMessage', string>
>;

export interface Feature {
  /** Name of the feature's records in mixed lists. */
  label: string;
  /** The role in which users work with the feature's records. Staff by default. */
  role?: Role;
  /** The feature's name in `SchoolArea.codeSupport`. */
  kind?: string;
  /** Permission code for new reports. */
  create?: string;
  /** The page with the form for a new report. It has a parameter `area`: {id, name}. */
  report?: PageName;
  list?: PageName;
  /**
   * The page with the to-dos. With the parameter `isQuick`, its rows open the page with the forms of all remaining
   * stages.
   */
  todo?: PageName;
  /** Whether the to-do tab has a separate row for quick to-dos. */
  quick?: true;
  detail?: (recordId: string) => PageCall;
  /**
   * The service and base path for revoking a report, or 'update' if the app revokes it by saving the whole report with
   * the state CANCELED. Missing if users can't revoke reports.
   */
  revoke?: readonly [service: ApiKey, path: string] | 'update';
  /** Requests for the feature's open records. ":member" in an address stands for the user's member id. */
  openRecordRequests?: readonly FeatureRequest[];
  /** Counts the open to-dos. `summary` converts replies other than a `TodoSummary`. */
  count?: FeatureRequest & { summary?: (counts: Counts) => TodoSummary };
}

const pageWithId = (name: PageName, more = {}) => {
  return (id: string): PageCall => [name, { id, ...more }];
};

const family: Role = ({ userType }) => userType !== 'STAFF';
const settlesBullying: Role = (_, rights) =>
  ['bullying:dispatch', 'bullying:dealwith', '*:*'].some((right) => rights.includes(right));

const NEW_TASKS = {
  page: 0,
  size: 2000,
  sort: 'updateTime DESC',
  filters: [{ name: 'state', op: '=' as const, value: 'NEW' }],
};

/** If a push is about all patrol tasks of a cycle, its `recordId` is one of these words. */
const CYCLES = ['day', 'week', 'month', 'special'];

/**
 * Describes the features for scans, pushes, notices and to-dos. Contains page names, because core can't import pages.
 */
export const FEATURES: Readonly<Record<AppBundleId, Feature>> = {
  danger: {
    label: '隐患上报',
    kind: 'DANGER',
    create: 'danger:create',
    report: 'DangerReportPage',
    list: 'DangerListPage',
    todo: 'DangerTodoPage',
    quick: true,
    detail: pageWithId('DangerDetailPage'),
    revoke: ['danger_url', '/v1/danger'],
    openRecordRequests: [{ module: 'danger_url', url: '/v1/danger/search/todo', args: OPEN_RECORDS }],
    count: { module: 'danger_url', url: '/v1/danger/search/allTodo' },
  },
  equipment: {
    label: '设备报修',
    kind: 'EQUIPMENT',
    create: 'equipment.record:create',
    report: 'RepairReportPage',
    list: 'RepairListPage',
    todo: 'RepairTodoPage',
    quick: true,
    detail: pageWithId('RepairDetailPage'),
    revoke: ['equipment_url', '/v1/repair'],
    openRecordRequests: [{ module: 'equipment_url', url: '/v1/repair/search/todo', args: OPEN_RECORDS }],
    count: { module: 'equipment_url', url: '/v1/repair/search/allTodo' },
  },
  patrol: {
    label: '安全巡查',
    kind: 'PATROL',
    create: 'patrol:create',
    report: 'PatrolReleasePage',
    list: 'PatrolIndexPage',
    todo: 'PatrolTodoPage',
    detail: (id) =>
      CYCLES.includes(`${id}`.toLowerCase())
        ? ['PatrolListPage', { type: id, activeState: 'NEW', school: false }]
        : ['PatrolDetailPage', { id }],
    openRecordRequests: [{ module: 'patrol_url', url: '/v1/patrol/search/mine', args: NEW_TASKS }],
    count: { module: 'patrol_url', url: '/v1/patrol/search/allTodo' },
  },
  dispute: {
    label: '纠纷排查',
    kind: 'DISPUTE',
    create: 'dispute:create',
    report: 'DisputeReportPage',
    list: 'DisputeListPage',
    todo: 'DisputeTodoPage',
    detail: pageWithId('DisputeDetailPage'),
    revoke: ['dispute_url', '/v1/dispute'],
    openRecordRequests: [{ module: 'dispute_url', url: '/v1/dispute/search/todo', args: OPEN_RECORDS }],
    count: { module: 'dispute_url', url: '/v1/dispute/search/allTodo' },
  },
  bullying: {
    label: '欺凌上报',
    role: settlesBullying,
    kind: 'BULLY',
    create: 'bullying:create',
    report: 'BullyingAddPage',
    list: 'BullyingPage',
    todo: 'BullyingTodoPage',
    detail: pageWithId('BullyingDetailPage', { manage: true }),
    revoke: 'update',
    openRecordRequests: [
      { business: '', url: '/v1/app/bullyReport/appPage?page=0&size=2000&state=CREATED' },
      { business: '', url: '/v1/app/bullyReport/appPage?page=0&size=2000&state=ASSIGNED&defuseId=:member' },
    ],
    count: {
      business: '',
      url: '/v1/app/bullyReport/getCountByUpcoming',
      summary: ({ dispatchCount = 0, resolveCount = 0, message, status }) => ({
        totalNum: dispatchCount + resolveCount,
        totalMessage: message,
        totalState: status,
      }),
    },
  },
  bureau: {
    label: '教育局督查',
    list: 'BureauListPage',
    todo: 'BureauTodoPage',
    detail: pageWithId('BureauTaskPage'),
    count: {
      module: 'patrol_url',
      url: '/v1/checkMainTask/handleCount?forAll=true',
      summary: ({ RETURN = 0, JOIN = 0, WAIT = 0, message }) => ({
        totalNum: RETURN + JOIN + WAIT,
        totalMessage: message,
      }),
    },
  },
  leave: { label: '学生请假', role: family, list: 'LeavePage', detail: pageWithId('LeaveDetailPage') },
  leaveApro: {
    label: '请假审批',
    list: 'LeaveApprovalPage',
    todo: 'LeaveTodoPage',
    detail: pageWithId('LeaveApprovalDetailPage'),
    count: {
      business: 'attendance_url',
      url: '/v1/appapi/studentvacateInfo/backlog',
      summary: ({ totalNum = 0, totalState, totalMessage }) => ({
        totalNum,
        totalMessage: [totalState, totalMessage].filter(Boolean).join(),
      }),
    },
  },
  childAtt: {
    label: '子女考勤',
    role: family,
    list: 'AttendancePunchChildPage',
    detail: pageWithId('AttendancePunchDetailPage'),
  },
  accessPar: {
    label: '来访预约',
    role: family,
    list: 'AccessManagementPage',
    detail: pageWithId('AccessManagementDetailPage'),
  },
  accessStaf: {
    label: '预约管理',
    list: 'AccessStaffPage',
    todo: 'AccessStaffTodoPage',
    detail: pageWithId('AccessStaffDetailPage'),
    count: {
      business: 'visitor_url',
      url: '/v1/app/order/getCountByReservation',
      summary: ({ totalNum = 0, message }) => ({
        totalNum,
        totalMessage: totalNum > 0 ? `待回复,${message ?? ''}` : '',
      }),
    },
  },
  'security-ledger': { label: '消毒维保上报', list: 'WaterSafetyListPage', detail: pageWithId('WaterSafetyEditPage') },
  alarmNotify: { label: '警情预警', list: 'AlarmNotifyPage', detail: () => ['NotificationPage', {}] },
};

export function featureOf(bundleId: string): Feature | undefined {
  return Object.hasOwn(FEATURES, bundleId) ? FEATURES[bundleId as AppBundleId] : undefined;
}

/** Whether an area's QR code can accept reports of this app. See `SchoolArea.codeSupport`. */
export const isAreaApp = (bundleId: string): bundleId is RecordApp => !!featureOf(bundleId)?.kind;

export function roleOf(bundleId: string): Role {
  return featureOf(bundleId)?.role ?? (({ userType }) => userType === 'STAFF');
}
