/*
 * Answers requests about the school members bound to an account, the families of those members,
 * and a school's home page. The state lives in `world`: an account has a `members` list, and a
 * member has a `family` list of ids. The binding routes change these lists in place, so the lookup
 * routes use the new state on the next request. Lookups turn ids into members with `world.member`,
 * and the converters at the top shape the results for the replies.
 */
import { appOf, appTree } from './apps.ts';
import { search } from './query.ts';
import { checkFields, refuse, type Feature } from './router.ts';
import { nameInGrade, type Account, type Member, type World } from './school.ts';

/** Converts a member into the app's `Relation`. */
export function relationOf(world: World, { id, relationId, domain, name, userType }: Member, account: Account) {
  const { name: school, type, icon } = world.school(domain);
  const domainInfo = { id: domain, name: school, type, icon };
  // Two ids must not be mixed up: `id` is the binding, which `relation/remove` looks up, while
  // `domainUserId` is the person.
  return { id: relationId, domainUserId: id, domain, name, userType, profileId: account.id, domainInfo };
}

/** Returns the student number of a pupil, which contains the class and the seat. */
export function pupilNumber(id: string): string {
  // Takes the last two groups of digits in the id as class and seat: groups 3 and 12 give
  // "20250312". A missing group becomes "00", and longer groups aren't cut.
  const [classNumber = '', seat = ''] = (id.match(/\d+/g) ?? []).slice(-2);
  return `2025${classNumber.padStart(2, '0')}${seat.padStart(2, '0')}`;
}

/** Converts a pupil into the format of the business platform, with the class and the head teacher. */
export function pupilRecord(world: World, { id, domain, name, gender, classId }: Member) {
  // A pupil whose class isn't found still gets a record, with an empty grade, no class name, and a
  // `gradeId` that ends in "-".
  const { grade = '', name: className, headTeacherId = '' } = world.classes.find((each) => each.id === classId) ?? {};
  const owner = world.member(headTeacherId);
  return {
    id,
    name,
    gender,
    classId,
    className,
    gradeId: `${domain}-${grade}`,
    gradeIdName: grade,
    studentId: pupilNumber(id),
    owner: owner ? { userId: owner.id, name: owner.name } : null,
  };
}

/** The schools and children of users, the binding of accounts to members, and the home page of a school. */
export const relations: Feature = ({ platform, campus }, world) => {
  // lists only three schools of station users, who find the others with a search (see `station.ts`)
  const listedMembers = ({ members, station }: Account) => (station ? members.slice(0, 3) : members);
  platform.post('/v1/relation/find', ({ account }) =>
    listedMembers(account).map((member) => relationOf(world, member, account)),
  );
  platform.post('/profile-app/v1/relation/school', ({ account, body }) =>
    account.members.filter(({ domain }) => domain === body.domain).map((member) => relationOf(world, member, account)),
  );
  // Wraps the same relation in a person record. Members who aren't staff get an empty list of
  // positions.
  platform.post('/v1/relation/findDomainPersons', ({ account }) =>
    listedMembers(account).map((member) => ({
      id: member.relationId,
      name: member.name,
      relation: relationOf(world, member, account),
      positions: member.userType === 'STAFF' ? [{ name: member.title }] : [],
      createTime: Date.parse('2023-09-01T08:30:00+08:00'),
    })),
  );

  platform.post('/v1/profile/findProfilesByDomainUserIds', ({ body }) =>
    Object.fromEntries(
      (body as string[]).flatMap((id) => {
        // Unknown ids are left out of the resulting object instead of failing the whole request.
        const member = world.member(id);
        return member ? [[id, { id, name: member.name, realName: member.name, avatar: member.avatar }]] : [];
      }),
    ),
  );

  const classOf = ({ classId }: Member) => world.classes.find(({ id }) => id === classId);
  // Collects the children of the account's parent members. Without a `domain`, the children in all
  // of the account's schools are listed.
  platform.post('/v1/school/student/studentList', ({ account, query }) =>
    account.members
      .filter(({ domain }) => !query['domain'] || domain === query['domain'])
      .flatMap(({ userType, family }) => (userType === 'PATRIARCH' ? family : []))
      .flatMap((id) => world.member(id) ?? [])
      .map((pupil) => {
        const { grade = '', name = '' } = classOf(pupil) ?? {};
        // `deleteChildrenRelation` compares its `childrenId` with this "-record" id, so the suffix
        // must stay the same in both places.
        return {
          id: `${pupil.id}-record`,
          userId: pupil.id,
          name: pupil.name,
          photo: pupil.avatar,
          schoolName: world.school(pupil.domain).name,
          entranceTime: Date.parse('2025-09-01T00:00:00+08:00'),
          gradeName: grade,
          className: nameInGrade({ name, grade }),
        };
      }),
  );
  // Finds the accounts bound to this person or to someone whose `family` contains the person. An
  // empty nickname is replaced by the name.
  platform.post('/profile-app/v1/relation/findByDomainUserId/:id', ({ params }) =>
    world.accounts
      .filter(({ members }) => members.some(({ id, family }) => id === params.id || family.includes(params.id)))
      .map(({ id, profile: { name, nickName } }) => ({ id, profile: { name, nickName: nickName || name } })),
  );

  campus.get('/v1/app/school/getStudentByPatriarch', ({ member, query }) => {
    const parent = world.member(query['patriarchId'] ?? '');
    // Members may ask about themselves, and staff about anyone in their own school. An unknown id
    // has no domain and is refused here, so `parent` exists below.
    if (parent !== member && (parent?.domain !== member.domain || member.userType !== 'STAFF')) throw refuse(1004, '');
    return parent.family.flatMap((id) => world.member(id) ?? []).map((pupil) => pupilRecord(world, pupil));
  });

  // binding an account to a member of a school
  platform.post('/profile-app/v1/domain/readEx/:id', ({ params }) => world.schools.find(({ id }) => id === params.id));
  platform.post('/profile-app/v1/domainUser/getStudent/:id', ({ params }) => {
    // The result is wrapped in its own `data` field, inside the envelope of the router. For an
    // unknown id, that field is missing from the JSON.
    const pupil = world.member(params.id);
    return { data: pupil && { ...pupil, classRoom: classOf(pupil) } };
  });
  platform.post('/profile-app/v1/profile/getPatriarch/:id', ({ params }) => ({
    data: world
      .member(params.id)
      ?.family.flatMap((id) => world.member(id) ?? [])
      .map(({ id, domain, name }) => ({ guardian: { userId: id, domain, name } })),
  }));
  platform.post('/profile-app/v1/relation/create', ({ account, body }) => {
    const member = world.member(body.domainUserId);
    // The person must belong to the school that was sent. An unknown id gets the same refusal as a
    // wrong school.
    if (!member || member.domain !== body.domain) throw refuse(404, '学校没有此人员');
    checkFields(body, {
      profileId: account.id,
      name: member.name,
      userType: member.userType.toLowerCase(),
      state: 'ENABLED',
    });
    // This compares objects, not ids. It comes before the push, so a refused request leaves the
    // list as it was.
    if (account.members.includes(member)) throw refuse(2001, '该角色已经绑定');
    account.members.push(member);
  });
  platform.post('/profile-app/v1/relation/remove/:id', ({ account, params }) => {
    const index = account.members.findIndex(({ relationId }) => relationId === params.id);
    // Without this check, an index of -1 would make `splice` remove the last member of the
    // account.
    if (index < 0) throw refuse(404, '该角色没有绑定');
    account.members.splice(index, 1);
  });
  platform.post('/profile-app/v1/domainUser/deleteChildrenRelation', ({ account, body }) => {
    // Finds the account's own member who has this child, by rebuilding the record id that
    // `studentList` sends.
    const parent = account.members.find(({ family }) => family.some((id) => `${id}-record` === body.childrenId));
    if (!parent || body.userId !== account.id) throw refuse(404, '该学生没有绑定');
    // Assigns a new list to the member itself, so other accounts bound to the same member also
    // lose the child.
    parent.family = parent.family.filter((id) => `${id}-record` !== body.childrenId);
  });

  // the home page of a school
  platform.post('/profile-app/v1/application/getRoleApp', ({ account, body }) => {
    // A person who isn't bound to the account gets an empty list of apps, not an error.
    const member = account.members.find(({ id }) => id === body.userid);
    const apps = (member ? appTree(world, member) : []).flatMap(({ children }) =>
      children.flatMap((each) => each.apps),
    );
    return { appList: apps.map(({ frontUrl, icon, name }) => ({ resource: frontUrl, appIcon: icon, appName: name })) };
  });
  platform.post('/profile-app/v1/message/search', ({ account, body }) => {
    // Replaces `to` and `appBundleId` with the field names of the reply. Messages of unknown apps
    // get a general app name.
    const rows = world.notifications.map(({ to, appBundleId, ...message }) => ({
      ...message,
      domainUserId: to,
      app: { appName: appOf(world, appBundleId)?.name ?? '消息通知' },
    }));
    // Filters before the search, so that the search works only on messages to the account's own
    // members.
    return search(
      rows.filter(({ domainUserId }) => account.members.some(({ id }) => id === domainUserId)),
      body,
    );
  });
};
