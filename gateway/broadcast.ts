/*
 * Plays the part of one broadcast server per school and of the platform that keeps music,
 * recordings and logs. A member has to log in to the school's server before reading zones or
 * playing something. Playing returns a hash key, which the requests for stopping and for the
 * volume send back to find the playback. Servers, recordings and logs are separate lists in
 * memory, so a playback doesn't write a log by itself: the client does that with its own requests.
 */
import { randomUUID } from 'node:crypto';
import { checkFields, refuse, requireFields, type Feature, type Json, type OpenCall } from './router.ts';
import type { School } from './school.ts';

/** Each school's zones with their terminals (loudspeakers). The app hides "_" and the number in names. */
const ZONES: readonly [zone: string, terminals: readonly [name: string, volume: number, onLine?: boolean][]][] = [
  ['教学楼', [['一楼走廊_101', 40], ['二楼走廊_102', 45], ['三楼走廊_103', 50, false]]], // prettier-ignore
  ['操场', [['主席台_201', 80], ['跑道东侧_202', 70]]], // prettier-ignore
  ['校门', [['南门_301', 60]]],
];
const MUSIC: readonly [group: string, pieces: readonly [name: string, seconds: number][]][] = [
  ['铃声', [['上课铃_1693526400', 8], ['下课铃_1693526401', 6]]], // prettier-ignore
  ['校园音乐', [['校歌_1693526402', 185], ['运动员进行曲_1693526403', 240], ['放学曲_1693526404', 90]]], // prettier-ignore
];

/**
 * One entry in a server's `played` list. Later requests change the entry in place, and a stopped
 * playback stays in the list.
 */
interface Playback {
  hashKey: string;
  url: string;
  /** The names of the terminals. */
  terminals: string[];
  /** Set by a request. By default, each terminal keeps its own volume. */
  volume?: string;
  stopped: boolean;
}

/**
 * Builds a server with its own sets and lists, so that a login or playback at one school has no
 * effect on another.
 */
function serverOf({ id }: School) {
  const zones = ZONES.map(([name, terminals], zone) => ({
    name,
    itcTerminalList: terminals.map(([terminal, volume, onLine = true], index) => {
      // The zone's index sets the third part of the address and the terminal's index the last: the
      // second terminal of the first zone gets 10 and 12. Addresses are thus unique within a
      // school, as `play` needs, but repeat between schools.
      return { address: `192.168.${10 + zone}.${11 + index}`, name: terminal, volume, onLine };
    }),
  }));
  return { id, zones, signedInIds: new Set<string>(), played: [] as Playback[] };
}

/** The broadcast servers of the schools. The business platform stores their music, recordings and logs. */
export const broadcast: Feature = ({ broadcast, campus }, world) => {
  const servers = world.schools.map(serverOf);

  const serverAt = ({ params }: OpenCall) => {
    const server = servers.find(({ id }) => id === params['school']);
    if (!server) throw refuse(404, '没有这个广播服务器');
    return server;
  };
  // Finds the member through the session's account, so `userId` must be one of the identities of
  // the user who owns the token. Both that member's school and the `domain` in the query must be
  // the school in the path.
  const identify = (call: OpenCall) => {
    const server = serverAt(call);
    const { access_token = '', domain, userId } = call.query;
    const member = world.sessions.get(access_token)?.account.members.find(({ id }) => id === userId);
    if (!member || member.domain !== server.id || domain !== server.id) throw refuse(403, '不是本校的用户');
    return { server, member };
  };
  // Guards the requests that need a login. It identifies the member again on each call, so an
  // earlier login doesn't help once the session is gone.
  const signedInServer = (call: OpenCall) => {
    const { server, member } = identify(call);
    if (!server.signedInIds.has(member.id)) throw refuse(401, '请先登录广播服务器');
    return server;
  };

  broadcast.post('/:school/v1/broadcast/login', (call) => {
    const { server, member } = identify(call);
    // A set, so logging in twice changes nothing.
    server.signedInIds.add(member.id);
  });
  broadcast.get('/:school/v1/broadcast/getZone', (call) => signedInServer(call).zones);

  const play = (call: OpenCall) => {
    const { zones, played } = signedInServer(call);
    const { ipv4, url } = call.body;
    // `ipv4` may hold several addresses joined by ",". Addresses that no terminal has are ignored,
    // and the request is refused only if none is left.
    const addresses = String(ipv4).split(',');
    const terminals = zones
      .flatMap(({ itcTerminalList }) => itcTerminalList)
      .filter(({ address }) => addresses.includes(address))
      .map(({ name }) => name);
    if (!terminals.length || !url) throw refuse(400, '没有可播放的终端');
    // The address arrives percent-encoded and is stored decoded, so that the list of playbacks
    // shows it in readable form.
    const playback = { hashKey: randomUUID(), url: decodeURI(url), terminals, stopped: false };
    played.push(playback);
    return playback.hashKey;
  };
  broadcast.post('/:school/v1/broadcast/play/mp3', (call) => {
    const { url, musicKey } = call.body;
    // The pattern finds each character outside the visible ASCII range, including spaces. An
    // address with Chinese characters must therefore be percent-encoded by the client before it is
    // sent.
    if (/[^!-~]/.test(url) || !musicKey) throw refuse(400, '音乐地址不正确');
    return play(call);
  });
  broadcast.post('/:school/v1/broadcast/play/record', (call) => {
    checkFields(call.body, { isConvert: true });
    return play(call);
  });

  // Searches only the server of the school in the path, so a key from another school is not found.
  const findPlayback = (call: OpenCall) => {
    const found = signedInServer(call).played.find(({ hashKey }) => hashKey === call.body.hashKey);
    if (!found) throw refuse(404, '没有这个广播');
    return found;
  };
  broadcast.post('/:school/v1/broadcast/play/control', (call) => {
    checkFields(call.body, { operate: '0' });
    // Marks the entry instead of removing it, so its key can still be found afterwards.
    findPlayback(call).stopped = true;
  });
  broadcast.post('/:school/v1/broadcast/play/volume', (call) => {
    requireFields(call.body, 'volume');
    findPlayback(call).volume = call.body.volume;
  });
  /** For tests: everything that the server has played. */
  broadcast.get('/:school/played', (call) => serverAt(call).played);

  // The address ends with the school's id, the same id by which `serverAt` finds the server.
  campus.get('/v1/webapi/broadcastconfig/page', ({ school }) => ({
    records: [{ serverAddress: `${world.url}/broadcast-server/${school.id}/`, serverPort: null }],
  }));
  campus.get('/v1/webapi/broadcastgroup/getGroupMusicList', () =>
    MUSIC.map(([groupName, pieces]) => ({
      groupName,
      musics: pieces.map(([musicName, musicLength]) => {
        // The part before "_" names the sound file and the part after it forms the key:
        // "上课铃_1693526400" gives the title "上课铃" and the key "music-1693526400". The length in the
        // path is the piece's number of seconds.
        const title = musicName.split('_')[0];
        const musicUrl = `${world.url}/storage/music/${musicLength}/${title}.wav`;
        return { musicName, musicLength, musicUrl, musicKey: `music-${musicName.split('_')[1]}` };
      }),
    })),
  );

  const seconds = () => Math.floor(Date.now() / 1000);
  // Gives each school two recordings, made two and three days ago. The ids are assigned after the
  // lists are joined, so they are unique across schools and not only within one.
  const recordings: Json[] = servers.flatMap(({ id: domain }) =>
    [['放学安全提醒', 20], ['午休结束通知_1693526405', 12]].map(([recordName, recordLength], index) => ({
      domain, recordName, recordLength, recordGroupId: 1, recordType: '1',
      recordUrl: `${world.url}/storage/music/${recordLength}/recording.wav`,
      createTime: seconds() - (index + 2) * 86_400,
    })),
  ); // prettier-ignore
  recordings.forEach((recording, index) => (recording.id = index + 1));
  // Compares ids as text, because they are numbers in the list but strings in a path. Throwing
  // when nothing is found also protects the deletion below: `splice` with -1 would remove the last
  // recording.
  const indexOfRecording = (domain: string, id: unknown) => {
    const found = recordings.findIndex((one) => one.domain === domain && `${one.id}` === `${id}`);
    if (found < 0) throw refuse(404, '录音不存在');
    return found;
  };
  campus.get('/v1/webapi/broadcastrecord/findAll', ({ school }) =>
    recordings.filter(({ domain }) => domain === school.id),
  );
  campus.post('/v1/webapi/broadcastrecord', ({ school, body }) => {
    if (!body.recordUrl) throw refuse(400, '没有录音文件');
    requireFields(body, 'recordName', 'recordLength');
    checkFields(body, { recordGroupId: 1, recordType: '1' });
    const id = Math.max(...recordings.map((one) => one.id)) + 1;
    // The server's own values follow the spread and so win over the same fields in the body. New
    // recordings go to the front of the list.
    recordings.unshift({ ...body, id, domain: school.id, createTime: seconds() });
  });
  campus.put('/v1/webapi/broadcastrecord', ({ school, body }) => {
    const index = indexOfRecording(school.id, body.id);
    // The body takes the place of the stored recording, so it has to bring every field that the
    // recording has; a missing one would be lost.
    requireFields(body, ...Object.keys(recordings[index]!));
    recordings[index] = body;
  });
  campus.del('/v1/webapi/broadcastrecord/:id', ({ school, params }) => {
    recordings.splice(indexOfRecording(school.id, params.id), 1);
  });

  const logs: Json[] = [];
  campus.get('/v1/webapi/broadcastlog/page', ({ query }) => {
    // Logs are appended, so the last match is the newest one. Without a match the answer is an
    // empty object, not an error.
    return logs.findLast(({ createBy }) => createBy === query['createBy']) ?? {};
  });
  campus.post('/v1/webapi/broadcastlog', ({ member, body }) => {
    requireFields(body, 'logHashKey', 'taskName', 'logStatus');
    // Logs are not removed, so the length plus one is a free id. `createBy` comes after the
    // spread, so the body can't choose the owner.
    const log = { ...body, id: logs.length + 1, createBy: member.id, createTime: seconds() };
    logs.push(log);
    return log;
  });
  campus.put('/v1/webapi/broadcastlog', ({ member, body }) => {
    // Members can change only logs that they created. The id is compared strictly and must be sent
    // as a number.
    const log = logs.find(({ id, createBy }) => id === body.id && createBy === member.id);
    if (!log) throw refuse(404, '没有这条播放记录');
    requireFields(body, 'logStatus');
    Object.assign(log, body);
  });
};
