/**
 * Gives sample parameters for the pages about pupils, staff, parents and clubs. Some pages get
 * only an id, while the parent and club pages get a whole record.
 */
const pupil = 'primary-class-1-pupil-1';
const parent = { id: 'primary-mother-record', userId: 'primary-mother', name: '方静怡', mobile: '13800000010' };
const club = {
  id: 'primary-club-1',
  name: '篮球社',
  content: '每周二、四放学后训练',
  manager: '林晓燕',
  cardNum: '330702199307237925',
  mobile: '13800000002',
  personCount: 16,
  createTime: 1709596800000,
};

/**
 * A person's record has another id than the user: the pupil's is 'primary-class-1-pupil-1-record'.
 */
export const directory: Record<string, object> = {
  StudentDetailPage: { id: `${pupil}-record` },
  StaffDetailPage: { id: 'primary-teacher-record' },
  ParentDetailPage: { data: parent },
  StayedDetailPage: { id: 'resident-3' },
  LeagueDetailPage: { item: club },
};

/** The guard has no permission to read the data on these pages. */
export const guard: Record<string, object> = {
  SchoolPersonPage: {},
  SchoolInformationPage: {},
  StaffSearchPage: {},
};
