/**
 * Maps page names to functions that import the page components on demand. Several names share a
 * component and differ only in their `preset`, whose keys are named like the component's inputs,
 * such as `branch`, `condition` or `kind`. An entry without a preset is just the import function.
 */
const standard = () => import('./standard.page').then((m) => m.StandardPage);
const systems = () => import('./systems.page').then((m) => m.SystemsPage);
const status = () => import('./status.page').then((m) => m.StatusPage);
const device = () => import('./places-of-device.page').then((m) => m.PlacesOfDevicePage);
const places = () => import('./places.page').then((m) => m.PlacesPage);
/**
 * A module is evaluated only once, so after one detail page has loaded it, the other names that
 * use `items` need no further download.
 */
const items = () => import('./items.page').then((m) => m.ItemsPage);

/**
 * `PlacesOfDevicePage` and `PlacesPage` turn this key into a `Branch` with `branchOf`. A new key
 * must be known there too.
 */
const equipment = { branch: 'equipment' };
const technical = { branch: 'technical' };
/**
 * The presets for conditions are spread together with one for a branch: `equipment` and `faulty`
 * give `{ branch: 'equipment', condition: 'faulty' }`. No key occurs in both kinds, so the order
 * doesn't matter.
 */
const used = { condition: 'used' };
const faulty = { condition: 'faulty' };
const expired = { condition: 'expired' };

/** The safety staff, the equipment and the technical systems of a school, down to single items. */
export const PRECAUTION_PAGES = {
  PrecautionPage: () => import('./overview.page').then((m) => m.PrecautionPage),

  // The pages about people have components of their own, so they need no preset. Only the page for
  // their standard is shared with the equipment.
  PrecautionPeopleGroupPage: () => import('./people-groups.page').then((m) => m.PeopleGroupsPage),
  PrecautionPeopleTeamPage: () => import('./people-team.page').then((m) => m.PeopleTeamPage),
  PrecautionPeopleSecurityPage: () => import('./people-guards.page').then((m) => m.PeopleGuardsPage),
  PrecautionPeopleDetailPage: () => import('./people-papers.page').then((m) => m.PeoplePapersPage),
  PrecautionPeopleQualificationPage: { page: standard, preset: { kind: 'people' } },

  PrecautionEquipmentGroupPage: { page: systems, preset: equipment },
  PrecautionEquipmentStatusPage: { page: status, preset: equipment },
  PrecautionEquipmentDevicePage: { page: device, preset: equipment },
  PrecautionEquipmentProblemPage: { page: places, preset: { ...equipment, ...faulty } },
  PrecautionEquipmentScrapPage: { page: places, preset: { ...equipment, ...expired } },
  PrecautionEquipmentDeviceDetailPage: { page: items, preset: { ...equipment, ...used } },
  PrecautionEquipmentProblemDetailPage: { page: items, preset: { ...equipment, ...faulty } },
  PrecautionEquipmentScrapDetailPage: { page: items, preset: { ...equipment, ...expired } },
  PrecautionEquipmentQualificationPage: { page: standard, preset: { kind: 'equipment' } },

  PrecautionTechniquesGroupPage: { page: systems, preset: technical },
  PrecautionTechniquesStatusPage: { page: status, preset: technical },
  PrecautionTechniquesDevicePage: { page: device, preset: technical },
  PrecautionTechniquesProblemPage: { page: places, preset: { ...technical, ...faulty } },
  PrecautionTechniquesDeviceDetailPage: { page: items, preset: { ...technical, ...used } },
  PrecautionTechniquesProblemDetailPage: { page: items, preset: { ...technical, ...faulty } },
};
