import { Routes } from '@angular/router';

export const onboardingRoutes: Routes = [
  {
    path: 'tabs-login/add-delar',
    loadComponent: () => import('./add-delar/add-delar.page').then(m => m.AddDelarPage),
  },
  {
    path: 'tabs-login/dealer-hierarchy',
    loadComponent: () => import('./dealer-hierarchy/dealer-hierarchy.page').then(m => m.DealerHierarchyPage),
  },
];
