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
  {
    path: 'tabs-login/dashboard',
    loadComponent: () => import('./dashboard/dashboard.page').then(m => m.DashboardPage),
  },
  {
    path: 'tabs-login/dashboard/add-company',
    loadComponent: () => import('./add-company/add-company.page').then(m => m.AddCompanyPage),
  },
  {
    path: 'company-vehicle',
    loadComponent: () => import('./company-vehicle/company-vehicle.page').then(m => m.CompanyVehiclePage),
  },
  {
    path: 'tabs-login/vehicle-creation',
    loadComponent: () => import('./vehicle-creation/vehicle-creation.page').then(m => m.VehicleCreationPage),
  },
  {
    path: 'tabs-login/vehicle-registration',
    loadComponent: () =>
      import('./vehicle-registration/vehicle-registration.page').then(m => m.VehicleRegistrationPage),
  },
];
