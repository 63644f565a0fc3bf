import { CanMatchFn, Routes } from '@angular/router';

const manageFleetSections = ['vehicles', 'users', 'operators', 'profile'];
/** Route parameter for the section. The router passes it to the page's input of the same name. */
const sectionParameter = 'pagecomp';

const hasKnownSection: CanMatchFn = (_route, segments) => {
  const section = segments[1];
  return !section || manageFleetSections.includes(section.path);
};

export const administrationRoutes: Routes = [
  {
    path: `manage-fleet/:${sectionParameter}`,
    canMatch: [hasKnownSection],
    loadComponent: () => import('./manage-fleet/manage-fleet.page').then(m => m.ManageFleetPage),
  },
  {
    path: 'generalform',
    loadComponent: () => import('./generalform/generalform.page').then(m => m.GeneralformPage),
  },
  {
    path: 'maintanence',
    loadComponent: () => import('./maintanence/maintanence.page').then(m => m.MaintanencePage),
  },
  {
    path: 'advanced-expense-maintenance',
    loadComponent: () =>
      import('./advanced-expense-maintenance/advanced-expense-maintenance.page').then(
        m => m.AdvancedExpenseMaintenancePage,
      ),
  },
];
