/*
 * Keeps the patrols of school police in memory and shows them to the officer who made them. Setup
 * fills in sample patrols through `startPatrol`, which also serves real sign-ins. An officer signs
 * in, then saves the log and files as often as needed, until a request with `signoutStatus` ends
 * the patrol and later ones are refused. The routes reach existing patrols through `own` or
 * `find`, so officers don't see those of others.
 */
import { dayText, firstOfMonth, midnight, schoolDays } from './calendar.ts';
import { paged } from './query.ts';
import { checkFields, json, refuse, requireFields, type Call, type Feature } from './router.ts';
import { PATROLS } from './sample-police.ts';
import type { Member } from './school.ts';

interface PatrolFile {
  id: string;
  fileName: string;
  /** "0" picture, "1" clip, "2" voice note. */
  fileType: string;
  fileUrl: string;
  fileLength?: string;
  fileSize?: string;
  logId: string;
}

/**
 * `signoutDate` and `signoutStatus` change together: null and false while the patrol is open, a
 * time and true afterwards.
 */
interface Patrol {
  id: string;
  memberId: string;
  signPositionId: string;
  signPositionName: string;
  /**
   * Local time as text that starts with the date, so patrols of a day or month can be found by
   * prefix.
   */
  signDate: string;
  signoutDate: string | null;
  signoutStatus: boolean;
  createTime: number;
  log: { id: string; pinsContent: string }[];
  files: PatrolFile[];
}

/** How many months ago the sample patrols begin. */
const MONTHS = 3;
/** The number of school days from one sample patrol to the next. */
const DAYS_BETWEEN = 2;

/**
 * `toTimeString` also names the time zone. The first eight characters are just the time, such as
 * `08:05:00`.
 */
const timeText = (time: number) => `${dayText(time)} ${new Date(time).toTimeString().slice(0, 8)}`;

/** Patrols of school police. An officer signs in at a place, keeps a log of the patrol, and signs off. */
export const police: Feature = ({ signin }, world) => {
  const patrols: Patrol[] = [];
  // Shared by logs and files, so `police-log-1` can be followed by `police-file-2`.
  let lastId = 0;
  const nextId = (kind: string) => `police-${kind}-${++lastId}`;

  const startPatrol = (by: Member, signPositionId: string, signPositionName: string, time = Date.now()): Patrol => {
    const record = {
      id: `police-sign-${patrols.length + 1}`,
      memberId: by.id,
      signPositionId,
      signPositionName,
      signDate: timeText(time),
      signoutDate: null,
      signoutStatus: false,
      createTime: time,
      log: [],
      files: [],
    };
    patrols.push(record);
    return record;
  };

  const officer = world.member('primary-police')!;
  const now = Date.now();
  // Newest first, so `ago` is 0 for the latest school day.
  const days = schoolDays({ start: firstOfMonth(now, -MONTHS), end: midnight(now) }).reverse();
  days.forEach((day, ago) => {
    if (ago % DAYS_BETWEEN) return;
    // `ago` is 0, 2, 4 and so on here, which gives 0, 1, 2, and starts over when `PATROLS` is used
    // up.
    const patrol = PATROLS[(ago / DAYS_BETWEEN) % PATROLS.length]!;
    const { position, signInTime, signOffTime, text, photos = [], clip, voice } = patrol;
    // A date with a time but no zone is read as local time.
    const at = new Date(`${dayText(day)}T${signInTime}`).getTime();
    const record = startPatrol(officer, `primary-${position || 'unnamed'}`, position, at);
    const logId = nextId('log');
    const file = (fileType: string, fileName: string, fileUrl: string) =>
      record.files.push({ id: nextId('file'), fileType, fileName, fileUrl, logId });
    if (text) record.log.push({ id: logId, pinsContent: text });
    for (const photo of photos) file('0', `${photo}.jpg`, world.photo(photo));
    if (clip) file('1', `${clip}.mp4`, `${world.url}/storage/clip/${encodeURIComponent(clip)}.mp4`);
    if (voice) {
      file('2', '录音', `${world.url}/storage/voice.wav`);
      // Applies to the voice note that was just added, so it has to follow that call directly.
      Object.assign(record.files.at(-1)!, { fileLength: '02', fileSize: '15.67 KB' });
    }
    // only the latest patrol can still be open
    if (signOffTime || ago)
      Object.assign(record, { signoutDate: `${dayText(day)} ${signOffTime ?? '17:30:00'}`, signoutStatus: true });
  });

  // Sorting is needed because the samples are stored newest first, while new patrols go to the
  // end. `filter` makes a new array, so `patrols` keeps its order.
  const own = ({ member }: Call) =>
    patrols.filter(({ memberId }) => memberId === member.id).sort((a, b) => b.createTime - a.createTime);
  // The patrol of another officer is refused in the same way as an unknown id.
  const find = (call: Call): Patrol => {
    const found = own(call).find(({ id }) => id === call.params['id']);
    if (!found) throw refuse(1001, '');
    return found;
  };

  // all other replies of this service have a `status` instead of a `code`
  signin.get('/v1/appapi/policepatrollog/page', (call) =>
    json({ code: 200, message: '操作成功', result: paged(own(call), call.query) }),
  );
  signin.post('/v1/sigin/findPoliceSigns/:month', (call) =>
    own(call).filter(({ signDate }) => signDate.startsWith(call.params.month)),
  );
  signin.post('/v1/sigin/getSignDetail/:id', (call) => {
    checkFields(call.body, { signId: call.params.id });
    return find(call);
  });

  signin.post('/v1/sigin/policeSign', (call) => {
    const { signPositionId, signPositionName } = call.body;
    if (!signPositionId) throw refuse(400, '签到位置不能为空');
    requireFields(call.body, 'signPositionName');
    const today = dayText(Date.now());
    // A second sign-in at the same place on the same day returns the earlier patrol, even if it
    // has ended. Another place starts a new one.
    const earlier = own(call).find((one) => one.signPositionId === signPositionId && one.signDate.startsWith(today));
    // A copy, so that `firstRecord` is in the reply but not in the stored patrol.
    if (earlier) return { ...earlier, firstRecord: false };
    return { ...startPatrol(call.member, signPositionId, signPositionName), firstRecord: true };
  });

  /**
   * Saves the log of a patrol. `signoutStatus` ends the patrol. Until then, a request that is sent twice stores
   * its files twice. If its log has no `id`, it also stores the log twice.
   */
  signin.post('/v1/sigin/log/patrolSignOff/:id', (call) => {
    const record = find(call);
    if (record.signoutStatus) throw refuse(409, '');
    const { log, delFiles, file, signoutStatus } = call.body;
    // Checked before anything is changed, so a refused sign-off stores neither log nor files.
    if (signoutStatus && !log.pinsContent) throw refuse(400, '请填写巡查情况');
    let entry = record.log.find(({ id }) => id === log.id);
    // Also reached with an `id` that isn't in this patrol: the entry then gets a new id.
    if (!entry) record.log.push((entry = { id: nextId('log'), pinsContent: '' }));
    entry.pinsContent = log.pinsContent;
    // Ids separated by commas. Those that aren't in this patrol have no effect.
    const deletedIds = delFiles.split(',');
    // `id` and `logId` come after the spread, so they replace whatever the app sent.
    const added = file.map((one: PatrolFile) => ({ ...one, id: nextId('file'), logId: entry.id }));
    record.files = [...record.files.filter(({ id }) => !deletedIds.includes(id)), ...added];
    if (signoutStatus) Object.assign(record, { signoutStatus, signoutDate: timeText(Date.now()) });
    return record;
  });
};
