const standard = () => import('./standard.page').then((m) => m.StandardPage);

/** The three precautions of a school: its people, its equipment, its technical systems. */
export const PRECAUTION_PAGES = {
  PrecautionPage: () => import('./overview.page').then((m) => m.PrecautionPage),
  PrecautionPeopleGroupPage: () => import('./people-groups.page').then((m) => m.PeopleGroupsPage),
  PrecautionPeopleTeamPage: () => import('./people-team.page').then((m) => m.PeopleTeamPage),
  PrecautionPeopleSecurityPage: () => import('./people-guards.page').then((m) => m.PeopleGuardsPage),
  PrecautionPeopleDetailPage: () => import('./people-papers.page').then((m) => m.PeoplePapersPage),
  PrecautionPeopleQualificationPage: { page: standard, preset: { of: 'people' } },
  PrecautionEquipmentQualificationPage: { page: standard, preset: { of: 'equipment' } },
};
