/*
 * Answers requests that don't belong to a single feature, mostly by looking things up in `world`.
 * Its own data are the notices: they are built and announced as notifications during setup, and
 * the detail route later joins a notice with the time of its notification by id. The routes with a
 * `:relation` go through `ownMember`, which limits them to members of the calling account. The
 * routes for to-do apps and notifications instead combine all members of that account.
 */
import { COUNTED_APP_IDS, appOf, appTree } from './apps.ts';
import { search } from './query.ts';
import { checkFields, refuse, type Call, type Feature } from './router.ts';

/** General data of the platform: help pages, versions, banner, apps, QR codes, notifications and notices. */
export const platform: Feature = ({ open, platform }, world) => {
  // Returns an object with the id as its key, so that several pages can be spread into one reply.
  const help = (bundleId: string, title: string) => ({
    [bundleId]: { bundleId, title, link: `${world.pagesUrl}/${bundleId}/index.html` },
  });
  open.post('/v1/helppage', () => ({
    ...help('aboutUs', '关于我们'),
    ...help('agreement', '用户协议'),
    ...help('introduction', 'Quillon介绍'),
    ...help('privacy', '隐私政策'),
  }));
  open.post('/v1/privacy/policy/version', ({ query }) => {
    checkFields(query, { project: 'CAMPUS' });
    return { version: '1' };
  });
  open.post('/v1/distribution/:platform/version/latest', () => ({
    version: '1.0.0',
    required: false,
    downloadUrl: `${world.pagesUrl}/campus.apk`,
  }));
  open.post('/v1/resource/getResourceCotent', ({ body }) => {
    checkFields(body, { uri: 'app.index', domainId: '0' });
    // Each pair has a caption, from which the picture is made, and the name of the page that it
    // links to.
    return [
      ['防溺水安全月', 'privacy'],
      ['一起守护校园安全', 'introduction'],
    ].map(([caption = '', page]) => ({
      url: world.photo(caption),
      actionLink: `${world.pagesUrl}/${page}/index.html`,
    }));
  });

  // Searches only within the calling account, so the relation of another account is refused just
  // like an unknown one.
  const ownMember = ({ account, params }: Call) => {
    const member = account.members.find(({ relationId }) => relationId === params.relation);
    if (!member) throw refuse(1104, '当前身份不属于该用户');
    return member;
  };
  // Removes the two levels above the apps and keeps their order.
  const flatApps = (call: Call) =>
    appTree(world, ownMember(call)).flatMap(({ children }) => children.flatMap(({ apps }) => apps));
  platform.post('/v1/application/getRoleAppTree/:relation', (call) => appTree(world, ownMember(call)));
  platform.post('/v1/application/getRoleApp/:relation', flatApps);

  platform.post('/v1/application/getTodoApps', ({ account }) => {
    // Members of one account can have the same app. `find` below takes the first match, so it is
    // returned once.
    const apps = account.members
      .flatMap((member) => appTree(world, member))
      .flatMap(({ children }) => children.flatMap((group) => group.apps));
    // The result follows the order of `COUNTED_APP_IDS`. An id that no member has gives an empty
    // array, which `flatMap` drops.
    return COUNTED_APP_IDS.flatMap((id) => apps.find(({ bundleId }) => bundleId === id) ?? []);
  });

  /*
   * Sample QR codes (other ids of the sample data work, too):
   *   quillon:area:primary-area-3               the first classroom, without open reports
   *   quillon:area:primary-area-27              the kitchen, with an open danger report
   *   quillon:equipment:primary-device-1-1      a fire extinguisher
   *   quillon:equipment:primary-device-5-1      a water dispenser, with an open repair
   *   quillon:report:primary                    the place where the school's police officer signs in
   *   quillon:bind:primary-class-1-pupil-3      a pupil to be bound to an account
   */
  const scan = ({ body }: Call) => {
    // `quillon:area:primary-area-3` gives the scene `area` and the id `primary-area-3`. Text in
    // another form leaves `scene` undefined, so every case below fails and the code is refused.
    const [, scene, id = ''] = /^quillon:(\w+):([\w-]+)$/.exec(String(body.url)) ?? [];
    // A wrong scene gives false and an unknown id finds nothing. Either way the next case is
    // tried, down to the refusal after the last one.
    const area = scene === 'area' && world.area(id);
    if (area) return { scene, domain: area.domain, params: { id } };
    const item = scene === 'equipment' && world.units.find((each) => each.id === id);
    if (item) return { scene, domain: item.domain, params: { id } };
    const school = scene === 'report' && world.schools.find((each) => each.id === id);
    // The place is derived from the school: `primary` gives `primary-position-1`.
    if (school) return { scene, domain: id, params: { id: `${id}-position-1`, name: `${school.name}南大门` } };
    const member = scene === 'bind' && world.member(id);
    if (!member) throw refuse(404, '无法识别的二维码');
    const type = { STUDENT: 'student', STAFF: 'staff', PATRIARCH: 'patriarch' }[member.userType];
    return { scene, domain: member.domain, params: { type, userId: id, userName: member.name } };
  };
  platform.post('/v1/profile/qrscan', scan);
  platform.post('/profile-app/v1/profile/qrscan', scan);

  platform.post('/v1/domain/user/simpleSelect', ({ body }) => {
    const staff = world.members.filter(({ domain, userType }) => domain === body.domain && userType === 'STAFF');
    // Without a `permission` in the request, all staff of the school are offered.
    const permitted = staff.filter((member) => !body.permission || world.hasPermission(member, body.permission));
    return search(
      permitted.map(({ id, name, title, departmentId }) => ({
        id,
        name,
        organization: world.departments.find((department) => department.id === departmentId),
        positionName: title,
      })),
      body,
    );
  });

  platform.post('/v1/notification/search', ({ account, body }) => {
    // Notifications go to members, not accounts, so those of all members are collected, whichever
    // one is in use.
    const own = new Set(account.members.map(({ id }) => id));
    const found = search(
      world.notifications.filter(({ to }) => own.has(to)),
      body,
    );
    // The app is looked up after the search, so only for the rows that are returned.
    return { ...found, rows: found.rows.map((row) => ({ ...row, app: appOf(world, row.appBundleId) })) };
  });

  // By id for the detail route. The order also sets the age of the notifications: later entries
  // are older.
  const notices = new Map(
    [
      {
        id: 'notice-1',
        title: '关于开展校园消防安全专项检查的通知',
        message: `<p>各位老师：</p><p>本周五前请完成<b>教室、实验室和食堂</b>的消防自查，发现问题立即上报。</p>
<p><img src="${world.photo('消防通道保持畅通')}" alt="" /></p>`,
        type: 'TEXT' as const,
        files: ['消防自查表.xlsx', '消防通道示意图.jpg'],
      },
      {
        id: 'notice-2',
        title: '暑期防溺水安全提醒',
        message: '请家长务必看管好孩子，不到无人看护的水域玩耍。',
        type: 'TEXT' as const,
        files: [],
      },
      {
        id: 'notice-3',
        title: '一分钟学会使用灭火器',
        message: '提、拔、握、压，请各班在本周安全课上播放。',
        type: 'VIDEO' as const,
        files: ['灭火器使用方法.mp4'],
      },
    ].map((notice) => [notice.id, notice]),
  );
  const hoursAgo = (hours: number) => Date.now() - hours * 3_600_000;
  // Only the first member of each account, so that a user with several members gets each notice
  // once.
  const everyone = world.accounts.flatMap(({ members }) => members.slice(0, 1));
  // The three notices are 2, 30 and 58 hours old at the start.
  [...notices.values()].forEach(({ id, title, type }, index) =>
    world.notify(everyone, { type, title, message: title, recordId: id, createTime: hoursAgo(2 + index * 28) }),
  );
  // The folder depends on what follows the first dot of a file name. Names therefore need exactly
  // one dot, and a new extension needs an entry here, or the path would contain `undefined`.
  const folders: Record<string, string> = { jpg: 'photo', mp4: 'clip', xlsx: 'document' };
  platform.post('/v1/message/:id/detail', ({ params }) => {
    const notice = notices.get(params.id);
    if (!notice) return null;
    const { files, ...message } = notice;
    // All recipients of a notice got the same time, so the first notification found will do.
    const createTime = world.notifications.find(({ recordId }) => recordId === notice.id)?.createTime;
    return {
      message: { ...message, sign: '临江区教育局安全科', createTime, sendTime: createTime },
      fileList: files.map((name, index) => ({
        id: `${notice.id}-file-${index + 1}`,
        name,
        path: `${world.url}/storage/${folders[name.split('.')[1]!]}/${encodeURIComponent(name)}`,
        size: 24_576,
      })),
    };
  });
};
