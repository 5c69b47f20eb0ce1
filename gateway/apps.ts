/*
 * Holds the catalogue of launcher apps and answers two questions about it. `appOf` finds the name
 * and icon of one app by its bundle id, whoever asks, while `appTree` builds the launcher that a
 * given member sees. Both read the same constant and leave it unchanged. They take icons,
 * permissions and the address of web pages from `world`, so the catalogue itself holds only icon
 * names, colours, codes and paths.
 */
import type { Member, World } from './school.ts';

/** The ids of the apps with a to-do counter, in the order of the to-do tab. */
export const COUNTED_APP_IDS = [
  'danger',
  'dispute',
  'patrol',
  'equipment',
  'bureau',
  'bullying',
  'accessStaf',
  'leaveApro',
];

/**
 * An app in the launcher. `frontUrl` is the name of a page in `src/pages`, or the path of a web app. `permissions` are
 * codes joined by ",". Users need one of them.
 */
type App = [bundleId: string, name: string, frontUrl: string, icon: string, permissions?: string];

/**
 * The order of categories, groups and apps is the order in the launcher, and the positions of
 * categories and groups also become part of their ids in `appTree`. The colour of a category
 * applies to the icons of all its apps. Keep each bundle id unique: `appOf` stops at the first
 * match, and `appTree` derives the app's id from it. Other code refers to apps by these ids as
 * well, such as `alarmNotify` in the notifications of alarms.ts. An app without a fifth value,
 * such as `announcement`, is open to every member.
 */
const CATALOGUE: { name: string; colour: string; groups: { name: string; apps: App[] }[] }[] = [
  {
    name: '安全管理',
    colour: 'd9480f',
    groups: [
      {
        name: '隐患与巡查',
        apps: [
          ['danger', '隐患排查', 'DangerListPage', 'warning', 'danger:create'],
          ['equipment', '设备报修', 'RepairListPage', 'build', 'equipment.record:create'],
          ['patrol', '安全巡查', 'PatrolIndexPage', 'footsteps', 'patrol:create,patrol:process'],
          ['dispute', '纠纷排查', 'DisputeListPage', 'people-circle', 'dispute:create'],
          ['bullying', '欺凌上报', 'BullyingPage', 'hand-left', 'bullying:create'],
          ['bureau', '教育局督查', 'BureauListPage', 'clipboard', 'bureau:process'],
          ['portalCou', '巡查统计', 'PortalStatisticsIndexPage', 'pie-chart', 'portalCou:statistics'],
        ],
      },
      {
        name: '应急与安防',
        apps: [
          ['precaution', '三防建设', 'PrecautionPage', 'shield-checkmark', 'workstate:*'],
          ['contingen', '应急预案', 'ContingencyPlanListPage', 'alert-circle', 'contingen:read'],
          ['monitoring', '视频监控', 'MonitoringPage', 'videocam', 'monitoring:read'],
          ['broadcast', '校园广播', 'BroadcastPage', 'megaphone', 'broadcast:app'],
          ['econtact', '一键报警', 'EmergencyContactPage', 'call', 'econtact.groups:read'],
          ['alarmNotify', '警情预警', 'AlarmNotifyPage', 'notifications', 'monitoring:read'],
        ],
      },
    ],
  },
  {
    name: '安全台账',
    colour: '0b7285',
    groups: [
      {
        name: '工作记录',
        apps: [
          ['smeeting', '安全会议', 'WorkingMeetingListPage', 'chatbubbles', 'smeeting:read'],
          ['sworking', '安全工作', 'WorkingRecordListPage', 'briefcase', 'sworking:read'],
          ['straning', '安全培训', 'TraningRecordListPage', 'school', 'straning:read'],
          ['sdrill', '应急演练', 'DrillRecordListPage', 'flame', 'sdrill:read'],
          ['workstate', '安全工作情况', 'SafetyWorkListPage', 'bar-chart', 'workstate:*'],
        ],
      },
      {
        name: '制度与报告',
        apps: [
          ['sreport', '安全月报', 'SafetyMonthReportPage', 'calendar', 'sreport.report:read'],
          ['sdocument', '安全制度', 'SafetyDocumentListPage', 'document-text', 'sdocument:read'],
          ['security-ledger', '消毒维保上报', 'WaterSafetyListPage', 'water', 'waterSecurityReport:read'],
        ],
      },
    ],
  },
  {
    name: '校园服务',
    colour: '2b8a3e',
    groups: [
      {
        name: '考勤与请假',
        apps: [
          ['staffAtt', '教职工考勤', 'AttendancePunchStaffPage', 'id-card', 'staffAtt:*'],
          ['studentAtt', '学生考勤', 'AttendancePunchStudentPage', 'finger-print', 'studentAtt:*'],
          ['attendanceRule', '考勤统计', 'AttendancePunchRulePage', 'podium', 'staffAtt:*,studentAtt:*'],
          ['personAtt', '本人考勤', 'AttendancePunchPersonalPage', 'time', 'personAtt:*'],
          ['childAtt', '子女考勤', 'AttendancePunchChildPage', 'happy', 'childAtt:*'],
          ['leave', '学生请假', 'LeavePage', 'bed', 'leave:*'],
          ['leaveApro', '请假审批', 'LeaveApprovalPage', 'checkmark-done', 'leaveApro:read'],
          ['studentCheck', '晨午检', 'StudentCheckListPage', 'thermometer', 'studentAtt:*'],
          ['studentCheckStatistics', '晨午检统计', 'StudentCheckStatisticsPage', 'stats-chart', 'studentAtt:*'],
        ],
      },
      {
        name: '人员与来访',
        apps: [
          ['accessStaf', '预约管理', 'AccessStaffPage', 'mail-open', 'accessStaf:read'],
          ['accessPar', '来访预约', 'AccessManagementPage', 'walk', 'accessPar:read'],
          ['accessRecord', '出入记录', 'AccessRecordPage', 'log-in', 'accessStaf:read'],
          ['person', '学校人员', 'SchoolPersonPage', 'people', 'person.staff:read,person.student:read'],
          ['school', '学校信息', 'SchoolInformationPage', 'business', 'school:read'],
          ['announcement', '通知公告', 'AnnouncementListPage', 'newspaper'],
          ['complaint', '账号申诉', 'ComplaintFirstPage', 'help-buoy'],
        ],
      },
    ],
  },
  {
    name: '警务与宣教',
    colour: '364fc7',
    groups: [
      {
        name: '校园警务',
        apps: [
          ['policeSignin', '校警巡查', 'PoliceSigninPage', 'location', 'bullying:dealwith'],
          ['policeWorking', '警务月报', 'PoliceWorkingRecordPage', 'reader', 'bullying:dealwith'],
        ],
      },
      {
        name: '安全宣教',
        apps: [
          ['education', '安全教育库', 'LegalEducationListPage', 'library', 'education:read'],
          ['classroom', '每周一课', 'LegalClassroomListPage', 'play-circle', 'classroom:read'],
          ['quiz', '知识竞赛', '/webapp/index.html', 'trophy'],
        ],
      },
    ],
  },
];

/**
 * Looks an app up without checking permissions. For `security-ledger` it returns the name 消毒维保上报
 * and the `water` icon in the colour 0b7285.
 */
export function appOf(world: World, bundleId: string) {
  // The search goes category by category because the colour belongs to the category and isn't
  // stored with the app.
  for (const { colour, groups } of CATALOGUE) {
    const app = groups.flatMap(({ apps }) => apps).find(([id]) => id === bundleId);
    if (app) return { name: app[1], icon: world.icon(app[3], colour) };
  }
  // An id that isn't in the catalogue gives undefined, so callers have to handle that case.
  return undefined;
}

/** Returns the apps that a member has access to, without empty groups and categories. */
export function appTree(world: World, member: Member) {
  // An app without codes is allowed. Otherwise one code is enough: `patrol:create,patrol:process`
  // admits a member who has only `patrol:process`. Codes such as `workstate:*` are passed on as
  // they are, so the meaning of the star is up to `world.hasPermission`.
  const allowed = (permissions?: string) =>
    !permissions || permissions.split(',').some((code) => world.hasPermission(member, code));
  // Ids are given before anything is filtered out, so they don't depend on the member: 人员与来访 is
  // `group-3-2` even if the group before it is hidden. The filters work from the inside out,
  // because a group is empty only once its apps are filtered, and a category only once its groups
  // are. A `frontUrl` that starts with a slash is the path of a web app and gets `world.pagesUrl`
  // in front. The name of a page stays as it is.
  return CATALOGUE.map(({ name, colour, groups }, category) => ({
    id: `category-${category + 1}`,
    name,
    children: groups
      .map((group, index) => ({
        id: `group-${category + 1}-${index + 1}`,
        name: group.name,
        apps: group.apps
          .filter(([, , , , permissions]) => allowed(permissions))
          .map(([bundleId, app, frontUrl, icon, permission = '']) => ({
            id: `app-${bundleId}`,
            bundleId,
            name: app,
            icon: world.icon(icon, colour),
            frontUrl: frontUrl.startsWith('/') ? world.pagesUrl + frontUrl : frontUrl,
            permission,
          })),
      }))
      .filter(({ apps }) => apps.length),
  })).filter(({ children }) => children.length);
}
