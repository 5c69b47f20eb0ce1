/*
 * Answers the requests of station accounts: a tree of areas, a filtered search of the schools they
 * belong to, and a list of followed schools. Areas are derived once from the locations of the
 * schools. Search and followed list both start from `schoolRelations`, which refuses other
 * accounts, and both leave the final filtering and paging to `search`. Followed schools are kept
 * in memory per account.
 */
import { search } from './query.ts';
import { refuse, requireFields, type Feature } from './router.ts';
import { relationOf } from './relations.ts';
import type { Account } from './school.ts';

/** The search for the schools of a station user, and the schools that the user follows. */
export const station: Feature = ({ platform }, world) => {
  /** All administrative areas that contain a school, such as "云江省,云溪市". */
  const locations = new Set(
    world.schools.flatMap(({ location }) =>
      location.split(',').map((_, index, names) => names.slice(0, index + 1).join(',')),
    ),
  );
  // Ids follow the order of the set, in which a parent precedes its children. If the first school
  // is in "云江省,云溪市", `region-1` is 云江省 with an empty parent location, and `region-2` is 云溪市 with
  // the parent location "云江省".
  const regions = [...locations].map((location, index) => {
    const names = location.split(',');
    return { id: `region-${index + 1}`, name: names.at(-1), location, parentLocation: names.slice(0, -1).join(',') };
  });
  const row = ({ id, name }: (typeof regions)[number]) => ({ id, name });

  platform.post('/v1/area/app/getRelationArea', () => [{ areaList: regions.slice(0, 3).map(row) }]);
  platform.post('/v1/area/app/findByPid/:id', ({ params }) => {
    const parent = regions.find(({ id }) => id === params.id);
    // For an unknown id, `parent?.location` is undefined and equals no parent location, so the
    // list is empty.
    return regions.filter(({ parentLocation }) => parentLocation === parent?.location).map(row);
  });

  const schoolRelations = (account: Account) => {
    if (!account.station) throw refuse(1104, '您没有对应操作权限');
    return account.members.map((member) => ({
      ...relationOf(world, member, account),
      school: world.school(member.domain),
    }));
  };
  platform.post('/v1/relation/findSchool/station', ({ account, body }) => {
    const { locations = [], stages = [], natureOfRunning, filters, ...page } = body;
    requireFields(body, 'sort', 'filters');
    // The commas added to both sides make only whole names match: "云江省,云溪市," starts with "云江省,",
    // but not with "云江省,云溪,". An empty list or a missing value means no restriction.
    const found = schoolRelations(account).filter(
      ({ school }) =>
        (!locations.length || locations.some((location: string) => `${school.location},`.startsWith(`${location},`))) &&
        (!stages.length || stages.includes(school.stage)) &&
        (!natureOfRunning || school.nature === natureOfRunning),
    );
    // the app filters by `name` to find a school, but in these rows, `name` is the name of the user
    return search(found, { ...page, filters: [{ ...filters?.[0], name: 'school.name' }] });
  });

  const followedIds = new Map<Account, Set<string>>();
  // Creates the set with two sample schools on first use. Later calls return the same set, so
  // additions and deletions last.
  const followedIdsOf = (account: Account) =>
    followedIds.get(account) ?? followedIds.set(account, new Set(['primary', 'school-4'])).get(account)!;
  platform.post('/v1/user/attentionSchool/attentionList', ({ account, body }) =>
    search(
      schoolRelations(account).filter(({ domain }) => followedIdsOf(account).has(domain)),
      body,
    ),
  );
  platform.post('/v1/user/attentionSchool/attention/:school', ({ account, params }) => {
    if (followedIdsOf(account).size >= 200) throw refuse(409, '最多可关注200所学校');
    followedIdsOf(account).add(params.school);
  });
  platform.post('/v1/user/attentionSchool/cancel/:school', ({ account, params }) => {
    followedIdsOf(account).delete(params.school);
  });
};
