/**
 * Maps page names to the components of the directory, each imported only when its function is
 * called. One search component and one person component serve several names, and a preset tells
 * them which category or kind to show. The remaining pages have a component of their own and no
 * preset.
 */
const search = () => import('./search.page').then((m) => m.DirectorySearchPage);
const person = () => import('./person.page').then((m) => m.DirectoryPersonPage);

/**
 * The presets are shared by two search pages each. The entries that check the permission spread
 * them into a new object, so the flag doesn't reach the other page.
 */
const student = { category: 'student' };
const staff = { category: 'staff' };
const parent = { category: 'parent' };
const resident = { category: 'resident' };
const club = { category: 'club' };

/**
 * The names must match what `open` in the categories pushes, for example `StayedDetailPage` for a
 * resident.
 */
export const DIRECTORY_PAGES = {
  ContactsPage: () => import('./contacts.page').then((m) => m.ContactsPage),
  SchoolInformationPage: () => import('./school-information.page').then((m) => m.SchoolInformationPage),
  SchoolPersonPage: () => import('./school-person.page').then((m) => m.SchoolPersonPage),

  StudentSearchSpecifiedPage: { page: search, preset: student },
  StaffSearchSpecifiedPage: { page: search, preset: staff },
  ParentSearchSpecifiedPage: { page: search, preset: parent },
  StayedSearchSpecifiedPage: { page: search, preset: resident },
  LeagueSearchSpecifiedPage: { page: search, preset: club },

  // These pages check the permission. For the search pages above, `SchoolPersonPage` does.
  StudentSearchPage: { page: search, preset: { ...student, checksPermission: true } },
  StaffSearchPage: { page: search, preset: { ...staff, checksPermission: true } },
  ParentSearchPage: { page: search, preset: { ...parent, checksPermission: true } },
  StayedSearchPage: { page: search, preset: { ...resident, checksPermission: true } },
  LeagueSearchPage: { page: search, preset: { ...club, checksPermission: true } },

  StudentDetailPage: { page: person, preset: { kind: 'student' } },
  StaffDetailPage: { page: person, preset: { kind: 'staff' } },
  ParentDetailPage: { page: person, preset: { kind: 'parent' } },
  StayedDetailPage: { page: person, preset: { kind: 'resident' } },
  // Takes no preset, since `ClubPage` gets its entry as `item` from the caller.
  LeagueDetailPage: () => import('./club.page').then((m) => m.ClubPage),
};
