import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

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
    path: 'tabs-login/dashboard/add-imei-company',
    loadComponent: () => import('../shared/add-imei-company/add-imei-company.page').then(m => m.AddImeiCompanyPage),
    providers: [popupAsPage],
    data: { imeiDetails: {} },
  },
  {
    path: 'tabs-login/dashboard/company-details',
    loadComponent: () => import('./dashboard/company-details.component').then(m => m.CompanyDetailsComponent),
    providers: [popupAsPage],
    data: { value: '' },
  },
  {
    path: 'tabs-login/dashboard/create-company',
    loadComponent: () => import('./dashboard/create-company.component').then(m => m.CreateCompanyComponent),
    providers: [popupAsPage],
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
