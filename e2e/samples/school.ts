/**
 * Gives sample parameters for the pages about a user's schools, children and relations. `relation`
 * holds the school as `domainInfo` and is used by several samples, so a change to it reaches them
 * all.
 */
const school = { id: 'primary', name: '临江区实验小学' };
const relation = {
  id: 'primary-principal-relation',
  domainUserId: 'primary-principal',
  domain: 'primary',
  name: '周明远',
  userType: 'STAFF',
  domainInfo: school,
};
/**
 * The pupil's user id. The child's record has the id 'primary-class-1-pupil-1-record', and the
 * detail page gets both.
 */
const pupil = 'primary-class-1-pupil-1';

/**
 * `RelationModalPage` gets the user id 'primary-principal' as its `relation`, not the id of the
 * relation.
 */
export const schools: Record<string, object> = {
  SchoolFollowListPage: { data: [relation] },
  ChildrenDetailPage: { children: { id: `${pupil}-record`, userId: pupil, name: '顾雨桐', schoolName: school.name } },
  ChildrenRelatedPage: { userId: pupil },
  AccountSchoolDetailPage: { item: { id: relation.id, name: relation.name, relation, positions: [{ name: '校长' }] } },
  RelationBindPage: {
    data: { scene: 'bind', domain: 'primary', params: { type: 'student', userId: pupil, userName: '顾雨桐' } },
  },
  PatriarchListPage: { userId: pupil },
  RelationModalPage: { relation: relation.domainUserId, domainData: [relation] },
  RelationSelectPage: { item: { domain: 'primary' } },
  SchoolPage: { domainData: [relation] },
  SchoolMessagePage: { domain: school },
  SchoolMessageDetailPage: { data: { title: '防溺水通知', message: '请家长看管好孩子。', domain: 'primary' } },
};

/** Parents see other content on these pages than staff. */
export const parent: Record<string, object> = {
  ChildrenPage: {},
  SchoolPage: {},
};
