import { account } from './account.ts';
import { alarmContacts } from './alarm-contacts.ts';
import { alarms } from './alarms.ts';
import { areas } from './areas.ts';
import { attendanceMonths } from './attendance-months.ts';
import { attendance } from './attendance.ts';
import { broadcast } from './broadcast.ts';
import { bullying } from './bullying.ts';
import { bureau } from './bureau.ts';
import { cameras } from './cameras.ts';
import { contingencyPlans } from './contingency-plans.ts';
import { danger } from './danger.ts';
import { directory } from './directory.ts';
import { dispute } from './dispute.ts';
import { education } from './education.ts';
import { equipment } from './equipment.ts';
import { leave } from './leave.ts';
import { monthReport } from './month-report.ts';
import { patrol } from './patrol.ts';
import { platform } from './platform.ts';
import { policeReports } from './police-reports.ts';
import { police } from './police.ts';
import { precaution } from './precaution.ts';
import { regulations } from './regulations.ts';
import { relations } from './relations.ts';
import { rollCalls } from './roll-call.ts';
import type { Feature } from './router.ts';
import { safetyRecords } from './safety-records.ts';
import { safetyWork } from './safety-work.ts';
import { station } from './station.ts';
import { storage } from './storage.ts';
import { visitors } from './visitors.ts';
import { waterSafety } from './water-safety.ts';

/** `cameras` must come before `storage`, whose route "/*" also matches live streams. */
export const features: readonly Feature[] = [
  account,
  alarmContacts,
  alarms,
  areas,
  attendance,
  attendanceMonths,
  broadcast,
  bullying,
  bureau,
  cameras,
  contingencyPlans,
  danger,
  directory,
  dispute,
  education,
  equipment,
  leave,
  monthReport,
  patrol,
  platform,
  policeReports,
  police,
  precaution,
  regulations,
  relations,
  rollCalls,
  safetyRecords,
  safetyWork,
  station,
  storage,
  visitors,
  waterSafety,
];
