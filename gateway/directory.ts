/*
 * Serves records of pupils, parents, staff, residents and clubs, along with police contacts and a
 * fact sheet about the school. Birthdays, card numbers and similar details are not stored: a
 * number derived from the member's id selects them, so repeated requests describe a person in the
 * same way. A people route checks a permission, narrows the members to the caller's school,
 * searches by name and only then builds records for the rows found. Clubs and the fact sheet reuse
 * the same record builders, so their details agree with the people lists.
 */
import { firstOfMonth } from './calendar.ts';
import { search } from './query.ts';
import { pupilNumber } from './relations.ts';
import { refuse, type Call, type Feature, type Json } from './router.ts';
import { CLUBS, LINKAGE, OFFICERS, RESIDENTS } from './sample-directory.ts';
import { SCHOOL_WITHOUT_DATA } from './sample-precaution.ts';
import type { Member, School } from './school.ts';

/** The calendar year in which the school year began. */
const schoolYear = new Date(firstOfMonth(Date.now(), -8)).getFullYear();
/**
 * A grade name is recognised by its first character. Indexes 0 to 5 are the primary grades and 6
 * to 8 the middle school grades, a split that `studentRecord` relies on.
 */
const GRADES = ['一', '二', '三', '四', '五', '六', '七', '八', '九'];

/**
 * Hashes an id to a whole number from 0 to 99,990 that depends on nothing but the id. For "a" it
 * is (7 × 31 + 97) % 99,991 = 314.
 */
const seedOf = (id: string) => [...id].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 99_991, 7);
/**
 * Wraps the seed around the list: seed 38 takes index 2 of four entries. The list must not be
 * empty, nor the seed negative.
 */
const pick = <T>(list: readonly T[], seed: number): T => list[seed % list.length]!;

/** Returns an identity card number with a valid check digit. */
function identityNumber(birthday: number, seed: number, gender?: string): string {
  // The Swedish locale writes dates as YYYY-MM-DD, so dropping the hyphens leaves the eight digits
  // needed here.
  const day = new Date(birthday).toLocaleDateString('sv').replaceAll('-', '');
  // The three-digit sequence runs from 100 to 899, odd for MALE and even otherwise: seed 37 gives
  // 74 + 1 + 100 = 175 for a male. Prefix, birthday and sequence make 17 digits, the length that
  // the weights below assume.
  const digits = `330702${day}${String((seed % 400) * 2 + Number(gender === 'MALE') + 100).padStart(3, '0')}`;
  // The weights are powers of two modulo 11, from 7 for the first digit to 2 for the last. A
  // remainder of 2 selects X as the check character.
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (2 ** (17 - index) % 11), 0);
  return digits + '10X98765432'[sum % 11];
}

/**
 * Police are excluded even if their user type is STAFF, which keeps them out of both the staff
 * list and the staff total.
 */
export const isStaff = ({ userType, role }: Member) => userType === 'STAFF' && role !== 'police';

/** The directory of a school: people, clubs, police contacts and facts about the school. */
export const directory: Feature = ({ campus, emergency }, world) => {
  const classOf = ({ classId }: Member) => world.classes.find(({ id }) => id === classId);
  // Stops a route by throwing, so it has to run before the route builds its answer.
  const check = ({ member }: Call, permission: string) => {
    if (!world.hasPermission(member, permission)) throw refuse(1004, '');
  };

  const personRecord = (member: Member, age: number) => {
    const { id, name, gender, phone, avatar } = member;
    const seed = seedOf(id);
    // Days stay between 1 and 28, so the date exists in each month and never rolls over into the
    // next one.
    const birthday = new Date(schoolYear - age, seed % 12, 1 + (seed % 28)).getTime();
    return {
      id: `${id}-record`,
      userId: id,
      name,
      gender,
      mobile: phone,
      photo: avatar,
      birthday,
      cardNum: identityNumber(birthday, seed, gender),
      national: seed % 19 ? 'Han' : pick(['She', 'Hui', 'Tujia', 'Miao'], seed),
      locationOfAccount: `云江省云溪市${pick(['临江区', '古渡镇', '青石乡'], seed)}`,
    };
  };

  const studentRecord = (member: Member) => {
    // A member without a known class gets empty names, and the next line then treats the pupil as
    // a first grader.
    const { grade = '', name = '' } = classOf(member) ?? {};
    const gradeIndex = Math.max(GRADES.indexOf(grade[0] ?? ''), 0);
    const seed = seedOf(member.id);
    // Counts back to the first year of the current school: both index 2 and index 8 entered two
    // years before this school year.
    const entered = schoolYear - (gradeIndex > 5 ? gradeIndex - 6 : gradeIndex);
    const basics = personRecord(member, gradeIndex + 6);
    return {
      ...basics,
      // only pupils of middle schools have a phone
      mobile: gradeIndex > 5 ? `137${String(10_000_000 + seed * 887).slice(-8)}` : '',
      gradeName: grade,
      className: name.slice(grade.length),
      studentId: pupilNumber(member.id),
      entranceTime: new Date(entered, 8, 1).getTime(),
      entranceType: pick(['near', 'NORMAL', 'near', 'sports'], seed),
      studyType: seed % 5 ? 'day' : 'inSchool',
      politicalAspects: gradeIndex > 6 && seed % 3 === 0 ? 'LEAGUEMEMBER' : 'MASS',
      address: `云溪市临江区望江街道育才路${(seed % 180) + 1}号`,
    };
  };
  // A role that is not listed here leaves `staffType` undefined.
  const STAFF_TYPES: Partial<Record<Member['role'], string>> = {
    principal: 'administration',
    dispatcher: 'administration',
    teacher: 'teacher',
    repairer: 'worker',
    guard: 'worker',
  };
  // Ages run from 27 to 56, and the entrance date lies 1 to 15 years before the school year, so
  // nobody starts work as a child.
  const staffRecord = (member: Member) => {
    const seed = seedOf(member.id);
    return {
      ...personRecord(member, 27 + (seed % 30)),
      staffType: STAFF_TYPES[member.role],
      jobState: seed % 9 ? 'on' : 'out',
      politicalAspects: pick(['PARTYMEMBER', 'MASS', 'MASS'], seed),
      entranceTime: new Date(schoolYear - 1 - (seed % 15), 7, 20).getTime(),
    };
  };
  const parentRecord = (member: Member) => ({
    ...personRecord(member, 34 + (seedOf(member.id) % 12)),
    workUnit: pick(['云溪市第一人民医院', '临江区供电公司', '个体经营', '云溪纺织厂', ''], seedOf(member.id)),
  });

  /** Adds two routes for a kind of member: a search by name, and the details of a member. */
  const addPeopleRoutes = (
    name: string,
    permission: string,
    isIncluded: (member: Member) => boolean,
    record: (member: Member) => { id: string },
    wrap = (one: Json) => one,
  ) => {
    campus.get(`/v1/app/school/get${name}List`, (call) => {
      check(call, `person.${permission}:read`);
      const own = world.members.filter((member) => member.domain === call.school.id && isIncluded(member));
      // Searching before mapping means that records are built just for the rows that the search
      // returns.
      const found = findByName(own, call);
      return { ...found, rows: found.rows.map(record) };
    });
    campus.get(`/v1/app/school/get${name}ById/:id`, (call) => {
      check(call, `person.${permission}:read`);
      // Lists send ids such as "x-record", while other callers may hold the plain member id.
      // Removing the suffix lets both find the member.
      const member = world.member((call.params as { id: string }).id.replace(/-record$/, ''));
      // An unknown id, a member of another school and a member of the wrong kind get the same
      // refusal, so the answer does not reveal which case applied.
      if (member?.domain !== call.school.id || !isIncluded(member)) throw refuse(1001, '');
      return wrap(record(member));
    });
  };
  // Rows need a `name`, because that is the field the filter looks at. Without a page in the
  // query, the search starts at page 0.
  const findByName = <T>(rows: readonly T[], { query: { name, page, size } }: Call) =>
    search(rows, { page: Number(page ?? 0), size: Number(size), filters: [{ name: 'name', op: '*', value: name }] });

  addPeopleRoutes('Student', 'student', ({ userType }) => userType === 'STUDENT', studentRecord);
  addPeopleRoutes('Patriarch', 'patriarch', ({ userType }) => userType === 'PATRIARCH', parentRecord);
  // Staff details are sent as a list with one record, unlike those of pupils and parents.
  addPeopleRoutes('Staff', 'staff', isStaff, staffRecord, (one) => [one]);

  // Residents belong to no school, so these records are built once and shared. The spread comes
  // last, so a field given in the sample data replaces the generated one.
  const residents = RESIDENTS.map((resident, index) => {
    const birthday = new Date(schoolYear - 30 - index * 3, index, 3 + index).getTime();
    const cardNum = identityNumber(birthday, index * 37, resident.gender);
    return { id: `resident-${index + 1}`, photo: '', cardNum, ...resident };
  });
  campus.get('/v1/app/school/getTemporaryList', (call) => {
    check(call, 'person.temporary:read');
    return findByName(residents, call);
  });
  campus.get('/v1/app/school/getTemporaryById/:id', (call) => {
    check(call, 'person.temporary:read');
    return residents.find(({ id }) => id === call.params.id);
  });

  // Rebuilds the clubs of the caller's school on each call. The permission check sits here so that
  // the three club routes share it.
  const clubs = (call: Call) => {
    check(call, 'person.community:read');
    const members = world.members.filter(({ domain }) => domain === call.school.id);
    const pupils = members.filter(({ userType }) => userType === 'STUDENT');
    return CLUBS.map(({ size, content, name, icon }, index) => {
      // The first teacher leads the first club, and so on. If there are fewer teachers than clubs,
      // the later clubs have no leader and their contact fields are empty.
      const leader = members.filter(({ role }) => role === 'teacher')[index];
      // Deals pupils out in turn, so nobody is in two clubs. With four clubs, the second gets
      // seats 1, 5, 9 and so on, cut off at its size.
      const participants = pupils.filter((_, seat) => seat % CLUBS.length === index).slice(0, size);
      const leaderRecord = leader && staffRecord(leader);
      return {
        id: `${call.school.id}-club-${index + 1}`,
        name,
        content,
        logo: world.icon(icon, '0b7285'),
        manager: leader?.name ?? '',
        mobile: leader?.phone ?? '',
        cardNum: leaderRecord?.cardNum ?? '',
        personCount: participants.length + Number(!!leader),
        createTime: new Date(schoolYear - 2, 2 + index, 5).getTime(),
        members: [
          ...(leaderRecord ? [{ name: leaderRecord.name, type: 'STAFF', staff: leaderRecord }] : []),
          ...participants.map((pupil) => ({ name: pupil.name, type: 'STUDENT', student: studentRecord(pupil) })),
        ],
      };
    });
  };
  campus.get('/v1/app/community/getCommunityCount', (call) => clubs(call).length);
  campus.get('/v1/app/community/getCommunityList', (call) => {
    // The member lists are dropped here because they hold full records; the route for club members
    // sends them.
    const rows = clubs(call).map(({ members: _, ...club }) => club);
    return findByName(rows, call);
  });
  campus.get('/v1/app/community/getCommunityPersonList', (call) => {
    // Club ids contain the school's id, so one from another school matches nothing and gives an
    // empty list.
    const club = clubs(call).find(({ id }) => id === call.query['communityId']);
    return findByName(club?.members ?? [], call);
  });

  // the lists of `ContactsPage`
  campus.get('/v1/app/addressbook/getAllPolices', ({ school }) => [
    ...world.members
      .filter(({ domain, role }) => domain === school.id && role === 'police')
      .map(({ name, phone }) => ({ ...OFFICERS[0], name, phone, photo: world.portrait(name) })),
    ...OFFICERS.slice(1).map((officer) => ({ ...officer, photo: world.portrait(officer.name) })),
  ]);
  campus.get('/v1/app/addressbook/campusPoliceLinkage', ({ school }) =>
    LINKAGE.map((unit) => ({ ...unit, name: unit.name.replace('学校', school.name) })),
  );

  const facts = (school: School) => {
    const own = world.members.filter(({ domain }) => domain === school.id);
    const pupils = own.filter(({ userType }) => userType === 'STUDENT');
    // Takes whichever of the two roles comes first among the members. If there is neither, the
    // principal fields below stay undefined.
    const inCharge = own.find(({ role }) => role === 'dispatcher' || role === 'principal');
    const row = {
      name: school.name,
      address: school.address,
      natureOfRunning: school.nature,
      dutyCalls: school.phone,
      staffTotal: own.filter(isStaff).length,
      lastSemester: pupils.length - 3,
      nextSemester: pupils.length,
      residentStudent: pupils.filter((pupil) => studentRecord(pupil).studyType === 'inSchool').length,
      principalId: inCharge?.id,
      principal: inCharge && { id: inCharge.id, name: inCharge.name },
      principalDutyCalls: inCharge?.phone,
    };
    return { rows: [row], total: 1 };
  };
  emergency.get('/v1/school/message/findAllSchool', (call) => {
    check(call, 'school:read');
    return facts(call.school);
  });
  // for the "三防建设" pages
  emergency.get('/v1/school/message/findAll', ({ school }) =>
    school.id === SCHOOL_WITHOUT_DATA ? { rows: [], total: 0 } : facts(school),
  );
};
