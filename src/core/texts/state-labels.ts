/** The labels of the codes in records. Codes are case-sensitive. */
export const Constants: Readonly<Record<string, string>> = {
  // States of reports, and results of their acceptance
  CREATED: '待分派',
  ASSIGNED: '待处理',
  PROCESSING: '处理中',
  RESOLVED: '待验收',
  PROCESSED: '已处理',
  COMPLETED: '已完成',
  CANCELED: '已撤销',
  RETURN: '退回',
  PASSED: '验收通过',
  UNPASSED: '验收未通过',
  PASS: '验收通过',
  NOPASS: '验收不通过',

  // Patrol tasks, danger levels, dispute plans
  NEW: '未巡查',
  CHECKED: '已巡查',
  NORMAL: '一般隐患',
  SERIOUS: '重大隐患',
  STABLE: '稳控方案',
  DEFUSE: '化解方案',

  // Patrol cycles, which some services send in lower case
  DAY: '日巡查',
  day: '日巡查',
  WEEK: '周巡查',
  week: '周巡查',
  MONTH: '月巡查',
  month: '月巡查',
  SPECIAL: '专项巡查',
  special: '专项巡查',

  // Patrol kinds
  AREA: '区域巡查',
  CHECK: '检查内容',
  FIRE: '灭火器',
  EQUIPMENT: '设备设施巡查',
  DEVICE: '设备设施巡查',
  SCHOOL: '校园技防系统',

  // Safety topics and places
  DORMITOTY: '学校宿舍安全',
  CLASSROOM: '教室安全',
  CANTEEN: '食堂安全',
  LAB: '实验室安全',
  GUARD: '门卫安全管理',
  FACILITY: '室外设施、体育设施器材',
  REST: '课间、上下楼梯、上下学安全',
  OTHER: '其他',
  ARCHIVES: '档案室',
  WAREHOUSE: '仓库',
  'FINANCE-OFFICE': '财务室',
  INFIRMARY: '医务室',
  'TEACHER-OFFICE': '教师办公室',
  'OUTDOOR-TOYS': '户外玩具',
  'OUTDOOR-SPORTS-EQUIPMENT': '户外体育器械',
  'TEACHING-BUILDING': '教学楼安全',
  'AROUND-SECURITY': '周边治安环境',
  'FIRE-SAFETY': '消防安全',
  'CAMPUS-SAFETY': '校园安全',

  // Danger categories
  SECURITY: '安全稳定风险评估',
  ON_CAMPUS: '校内安全隐患',
  AROUND_CAMPUS: '校园周边隐患',
  OTHER_CAMPUS: '其他不稳定因素',

  // Ways to acquire a device
  SELF: '自行采购',
  TRANSFER: '划拨',
  BIDDING: '招标采购',

  // Visits
  '0': '待回复',
  '1': '待来访',
  '2': '访问中',
  '3': '访问结束',
  '4': '拒绝来访',
  '5': '已过期',
  '6': '已取消',

  // Attendance
  notSet: '未设置',
  normal: '正常',
  late: '迟到',
  noPlan: '无对应考勤方案',
  absence: '缺勤',
  leaveEarly: '早退',
  leave: '请假',
  goOut: '外出',
  businessTravel: '出差',
  overtime: '加班',
  breakOff: '调休',
  absenceSchool: '旷课',
  invalidAttendance: '无效考勤',
};
