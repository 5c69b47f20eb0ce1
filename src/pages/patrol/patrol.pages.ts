/**
 * Maps the page names of the patrol feature to loaders that import a page only when called. Three
 * names share `contents`, and so the same picker page, and differ only in the `patrolKind` that
 * their `preset` supplies.
 */
const contents = () => import('./planning/content-picker.page').then((m) => m.ContentPickerPage);

/**
 * The keys are the names that pages pass to `NavService.push`, such as 'PatrolListPage', so a
 * renamed key needs the same change in those calls.
 */
export const PATROL_PAGES = {
  PatrolReleasePage: () => import('./planning/release.page').then((m) => m.ReleasePage),
  PatrolRegionPage: { page: contents, preset: { patrolKind: 'AREA' } },
  PatrolSecurityPage: { page: contents, preset: { patrolKind: 'SECURITY' } },
  PatrolEquipmentPage: { page: contents, preset: { patrolKind: 'DEVICE' } },
  PatrolDatepickerPage: () => import('./planning/day-picker.page').then((m) => m.DayPickerPage),
  PatrolMonthpickerPage: () => import('./planning/month-picker.page').then((m) => m.MonthPickerPage),
  PatrolMonthdatePage: () => import('./planning/month-rule.page').then((m) => m.MonthRulePage),

  PortalStatisticsIndexPage: () =>
    import('./statistics/portal-statistics-index.page').then((m) => m.PortalStatisticsIndexPage),
  PortalStatisticsSelectMonthPage: () =>
    import('./statistics/portal-statistics-select-month.page').then((m) => m.PortalStatisticsSelectMonthPage),

  PatrolIndexPage: () => import('./lists/patrol-index.page').then((m) => m.PatrolIndexPage),
  PatrolTodoPage: () => import('./lists/patrol-todo.page').then((m) => m.PatrolTodoPage),
  PatrolListPage: () => import('./lists/patrol-list.page').then((m) => m.PatrolListPage),
  // The key differs from the class name. `PatrolIndexPage` opens the list of plans under this key.
  PatrolTaskPage: () => import('./lists/patrol-plans.page').then((m) => m.PatrolPlansPage),
};
