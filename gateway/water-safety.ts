/*
 * Keeps water safety records of schools in memory, as a ledger plus a list of entries under the
 * same id. `create` refuses a second record of one type for the same school and semester, then
 * both it and `updateEntries` store through `save`, which validates everything first. A record can
 * be changed until `report` marks it as reported and notifies colleagues. Samples are created at
 * start by the same path as client requests.
 */
import { dayText, midnight, periodOf } from './calendar.ts';
import { search } from './query.ts';
import { json, refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { MAINTENANCE, LEDGERS } from './sample-water.ts';
import type { Member } from './school.ts';

interface Semester {
  id: number;
  name: string;
  start: number;
}

/** Returns the latest semesters, the current one first. Semesters begin in September and in February. */
function latestSemesters(count: number, now = new Date()): Semester[] {
  const year = now.getFullYear();
  const month = now.getMonth();
  // Numbers half-years consecutively, so that subtracting one gives the previous semester: twice
  // the year for spring, one more for autumn. Months count from 0. January belongs to the autumn
  // before: in January 2025 the id is 4050 - 1 = 4049, which is odd and gives 2024-2025, first
  // semester, from 1 September 2024. In March 2025 it is 4050, the second semester of 2024-2025,
  // from 20 February 2025.
  const present = year * 2 + (month >= 8 ? 1 : month ? 0 : -1);
  return Array.from({ length: count }, (_, back) => {
    const id = present - back;
    const startYear = Math.floor(id / 2);
    const isAutumn = id % 2 === 1;
    const years = isAutumn ? `${startYear}-${startYear + 1}` : `${startYear - 1}-${startYear}`;
    return {
      id,
      name: `${years}学年第${isAutumn ? '一' : '二'}学期`,
      start: new Date(startYear, isAutumn ? 8 : 1, isAutumn ? 1 : 20).getTime(),
    };
  });
}

/**
 * The head of a record. Its entries are kept separately, in `entries`.
 */
interface Ledger {
  id: string;
  domain: string;
  /** "WATERMAINTAIN" for the maintenance of drinking-water equipment. */
  type: string;
  name: string;
  semesterId: number;
  /**
   * Holds the whole semester, not just its name.
   */
  semesterName: Semester;
  reportState: 'NEW' | 'REPORTED';
  author: { id: string; name: string };
  updateTime: number;
}

/** The fields of each entry that may be empty. */
const ENTRY_FIELDS = [
  ...['deviceName', 'maintainDeviceName', 'maintainDeviceCode', 'maintainDeviceNum', 'maintainerQuanlity'],
  ...['cleanType', 'cleanInfo', 'clean', 'fileUrls'],
];

/** Records about water safety: at most one of each type per school and semester. */
export const waterSafety: Feature = ({ water }, world) => {
  const semesters = latestSemesters(5);
  const ledgers = new Map<string, Ledger>();
  /** The entries by the id of their ledger. */
  const entries = new Map<string, Json[]>();

  const check = ({ member }: Call, right: 'read' | 'report') => {
    if (!world.hasPermission(member, `waterSecurityReport:${right}`)) throw refuse(1004, '您没有对应操作权限');
  };
  // An unknown id gives an undefined domain, so it is refused just like a record of another
  // school.
  const find = (id: string, { member }: Call): Ledger => {
    const found = ledgers.get(id);
    if (found?.domain !== member.domain) throw refuse(1001, '');
    return found;
  };

  /** Stores a record with all its entries. */
  const save = (
    { id, domain, reportState }: Pick<Ledger, 'id' | 'domain' | 'reportState'>,
    { type, name, semesterId, insertList }: Json,
    by: Member,
    updateTime = Date.now(),
  ): Ledger => {
    // Compared as text, so the id can arrive as a number or as a string.
    const semester = semesters.find((one) => `${one.id}` === `${semesterId}`);
    if (!semester) throw refuse(400, '请选择学期');
    requireFields(insertList, ...ENTRY_FIELDS);
    // All entries are checked before anything is stored, so a refusal leaves the earlier record
    // and its entries untouched.
    const saved = insertList.map(({ fileUrls, maintainDate, ...entry }: Json, index: number) => {
      const unit = world.units.find((one) => one.id === entry.deviceId);
      // Also refuses an unknown device, whose domain is undefined.
      if (unit?.domain !== domain) throw refuse(400, '请选择本校设备');
      // the app sends two spaces before the time
      if (!/^\d{4}-\d\d-\d\d {2}00:00:00$/.test(maintainDate)) throw refuse(400, '维保日期不正确');
      if (!entry.maintainer || !entry.checker) throw refuse(400, '请填写执行人和检查者');
      const files = fileUrls ? { id: `${id}-files-${index + 1}`, fileUrls } : null;
      // Keeps the first ten characters, such as "2025-03-04" of "2025-03-04  00:00:00", and stores
      // the start of that day.
      const day = periodOf(maintainDate.slice(0, 10)).start;
      return { ...entry, id: `${id}-entry-${index + 1}`, maintainDate: day, fileUrls: files };
    });
    // Replaces the whole list. Entries are numbered from 1 again at each save, so their ids depend
    // on their position.
    entries.set(id, saved);
    const ledger: Ledger = {
      id,
      domain,
      type,
      reportState,
      name,
      semesterId: semester.id,
      semesterName: semester,
      updateTime,
      author: { id: by.id, name: by.name },
    };
    ledgers.set(id, ledger);
    return ledger;
  };

  const create = (sent: Json, by: Member, time?: number): Ledger => {
    const { domain } = by;
    // Looks for a record with the same school, type and semester, whatever its state.
    const isTaken = [...ledgers.values()].some(
      (one) => one.domain === domain && one.type === sent.type && `${one.semesterId}` === `${sent.semesterId}`,
    );
    if (isTaken) throw refuse(409, '');
    // The number is unique only as long as records are never removed from the map; a deletion
    // would let it repeat.
    return save({ id: `water-${ledgers.size + 1}`, domain, reportState: sent.reportState }, sent, by, time);
  };

  // Changes the given object in place, so it must be the one stored in `ledgers`. The notice goes
  // to members of the same school who may read records, except the reporter.
  const report = (ledger: Ledger, by: Member, createTime = Date.now()) => {
    ledger.reportState = 'REPORTED';
    world.notify(
      world.members.filter(
        (member) =>
          member.domain === by.domain && member !== by && world.hasPermission(member, 'waterSecurityReport:read'),
      ),
      { message: `${by.name}上报了${ledger.name}`, appBundleId: 'security-ledger', recordId: ledger.id, createTime },
    );
  };

  for (const {
    semester: back,
    by,
    count,
    reported,
    type = 'WATERMAINTAIN',
    title = '饮用水设备消毒维保记录',
  } of LEDGERS) {
    // `back` counts semesters into the past, with 0 for the current one.
    const semester = semesters[back]!;
    const member = world.member(by)!;
    const units = world.units.filter(({ domain, device }) => domain === member.domain && device.name === '饮水机');
    const insertList = MAINTENANCE.slice(0, count).map(({ day, unit: place, certificate, ...entry }) => {
      // `place` is an index into the drinking-water units of this member's school, not into all
      // units.
      const unit = units[place]!;
      return {
        ...entry,
        deviceId: unit.id,
        deviceName: [unit.device.name, unit.code, unit.area.name].join('-'),
        maintainDate: `${dayText(midnight(semester.start, day))}  00:00:00`,
        fileUrls: certificate ? world.photo(certificate) : '',
      };
    });
    // Sixty days after the start of the semester, at 16:00.
    const time = midnight(semester.start, 60) + 16 * 3_600_000;
    const sent = { semesterId: semester.id, name: semester.name + title, type, reportState: 'NEW', insertList };
    const ledger = create(sent, member, time);
    if (reported) report(ledger, member, time);
  }

  water.post('/v1/waterledger/search', (call) => {
    check(call, 'read');
    const { domain } = call.member;
    return search(
      [...ledgers.values()].filter((ledger) => ledger.domain === domain),
      call.body,
    );
  });
  water.get('/v1/waterledger/semester', () => json({ rows: semesters.map(({ id, name }) => ({ id, name })) }));
  water.post('/v1/waterledger/create', (call) => {
    check(call, 'report');
    return create(call.body, call.member);
  });
  water.get('/v1/waterledger/:id/read', (call) => {
    check(call, 'read');
    return find(call.params.id, call);
  });
  water.get('/v1/watermaintainrecord/:id', (call) => {
    check(call, 'read');
    return entries.get(find(call.params.id, call).id);
  });

  // Saves new entries for a record that isn't reported yet. The id, school and state come from the
  // stored ledger rather than from the body.
  const updateEntries = (call: Call) => {
    check(call, 'report');
    const ledger = find(call.params['id']!, call);
    if (ledger.reportState === 'REPORTED') throw refuse(409, '');
    return save(ledger, call.body, call.member);
  };
  // `void` drops the saved ledger, so the handler returns nothing.
  water.post('/v1/waterledger/:id/tempsave', (call) => void updateEntries(call));
  water.post('/v1/waterledger/:id/submit', (call) => {
    // Checked before saving, so that an empty list can't replace the stored entries.
    if (!call.body.insertList.length) throw refuse(400, '请添加维保信息');
    // `save` stores a new object, so the ledger returned by `updateEntries` has to be reported,
    // not the one found before.
    report(updateEntries(call), call.member);
  });
};
