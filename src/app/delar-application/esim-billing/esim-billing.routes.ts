import { Routes } from '@angular/router';

export const esimBillingRoutes: Routes = [
  {
    path: 'tabs-login/esim-billing-plan',
    loadComponent: () => import('./esim-billing-plan/esim-billing-plan.page').then(m => m.EsimBillingPlanPage),
  },
  {
    path: 'tabs-login/esim-accounts-mapping',
    loadComponent: () =>
      import('./esim-accounts-mapping/esim-accounts-mapping.page').then(m => m.EsimAccountsMappingPage),
  },
  {
    path: 'tabs-login/esim-billing-generation',
    loadComponent: () =>
      import('./esim-billing-generation/esim-billing-generation.page').then(m => m.EsimBillingGenerationPage),
  },
];
