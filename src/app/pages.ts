/*
 * Merges the page tables of the app's areas into one object and makes its keys known to the types
 * of the navigation service. The spreads run once, when the module loads; the declaration at the
 * end exists only for the compiler. A page added to one of these tables therefore needs no change
 * here, whereas a new table has to be imported and spread.
 */
import { COMPONENT_PAGES } from '../components/components.pages';
import { PICKER_PAGES } from '../components/picker.pages';
import { ACCOUNT_PAGES } from '../pages/account/account.pages';
import { ALARM_PAGES } from '../pages/alarm/alarm.pages';
import { ATTENDANCE_PAGES } from '../pages/attendance/attendance.pages';
import { BROADCAST_PAGES } from '../pages/broadcast/broadcast.pages';
import { BULLYING_PAGES } from '../pages/bullying/bullying.pages';
import { BUREAU_PAGES } from '../pages/bureau/bureau.pages';
import { CAMERA_PAGES } from '../pages/camera/camera.pages';
import { DIRECTORY_PAGES } from '../pages/directory/directory.pages';
import { EDUCATION_PAGES } from '../pages/education/education.pages';
import { EQUIPMENT_PAGES } from '../pages/equipment/equipment.pages';
import { LABORATORY_PAGES } from '../pages/laboratory/laboratory.pages';
import { LEAVE_PAGES } from '../pages/leave/leave.pages';
import { MESSAGE_PAGES } from '../pages/message/message.pages';
import { MONTH_REPORT_PAGES } from '../pages/month-report/month-report.pages';
import { PATROL_PAGES } from '../pages/patrol/patrol.pages';
import { PATROL_TASK_PAGES } from '../pages/patrol/task/task.pages';
import { POLICE_REPORT_PAGES } from '../pages/police-report/police-report.pages';
import { POLICE_PAGES } from '../pages/police/police.pages';
import { PRECAUTION_PAGES } from '../pages/precaution/precaution.pages';
import { RECORD_PAGES } from '../pages/record/record.pages';
import { RELATION_PAGES } from '../pages/relation/relation.pages';
import { ROLL_CALL_PAGES } from '../pages/roll-call/roll-call.pages';
import { SAFETY_DOCUMENT_PAGES } from '../pages/safety-document/safety-document.pages';
import { SAFETY_RECORD_PAGES } from '../pages/safety-record/safety-record.pages';
import { SAFETY_TOPIC_PAGES } from '../pages/safety-topic/safety-topic.pages';
import { SAFETY_WORK_PAGES } from '../pages/safety-work/safety-work.pages';
import { SCHOOL_PAGES } from '../pages/school/school.pages';
import { SHELL_PAGES } from '../pages/shell/shell.pages';
import { VISIT_PAGES } from '../pages/visit/visit.pages';
import { WATER_SAFETY_PAGES } from '../pages/water-safety/water-safety.pages';

/**
 * Page names must be unique across the tables: of two entries with the same key, the one spread
 * later silently replaces the earlier. The object has no type annotation on purpose of inference:
 * a wide one, such as a record with string keys, would lose the page names and the entry types
 * that are passed on below.
 */
export const PAGES = {
  ...COMPONENT_PAGES,
  ...SHELL_PAGES,
  ...ACCOUNT_PAGES,
  ...ALARM_PAGES,
  ...ATTENDANCE_PAGES,
  ...BROADCAST_PAGES,
  ...BULLYING_PAGES,
  ...BUREAU_PAGES,
  ...CAMERA_PAGES,
  ...DIRECTORY_PAGES,
  ...PICKER_PAGES,
  ...EDUCATION_PAGES,
  ...EQUIPMENT_PAGES,
  ...LABORATORY_PAGES,
  ...LEAVE_PAGES,
  ...MESSAGE_PAGES,
  ...MONTH_REPORT_PAGES,
  ...PATROL_PAGES,
  ...PATROL_TASK_PAGES,
  ...POLICE_REPORT_PAGES,
  ...POLICE_PAGES,
  ...PRECAUTION_PAGES,
  ...RECORD_PAGES,
  ...RELATION_PAGES,
  ...ROLL_CALL_PAGES,
  ...SAFETY_DOCUMENT_PAGES,
  ...SAFETY_RECORD_PAGES,
  ...SAFETY_TOPIC_PAGES,
  ...SAFETY_WORK_PAGES,
  ...SCHOOL_PAGES,
  ...VISIT_PAGES,
  ...WATER_SAFETY_PAGES,
};

/**
 * An interface can extend a named object type but not a `typeof` expression, hence the alias.
 */
type AllPages = typeof PAGES;

declare module '../core/navigation/nav.service' {
  // Merges with the interface of the same name in that module, so the name and the module path
  // must stay in step with it.
  interface Pages extends AllPages {}
}
