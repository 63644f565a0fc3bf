import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

/** Inputs for a form that's opened by URL. Only pages that open it as a popup can pass it an IMEI. */
const inputsWithoutImei = { value: '' };

export const certificatesRoutes: Routes = [
  {
    path: 'tabs-login/certificate',
    loadComponent: () => import('./certificate/certificate.page').then(m => m.CertificatePage),
  },
  {
    path: 'tabs-login/certificate/create-certificate',
    loadComponent: () => import('./certificate/create-certificate.component').then(m => m.CreateCertificateComponent),
    providers: [popupAsPage],
    data: inputsWithoutImei,
  },
  {
    path: 'tabs-login/certificate-generation',
    loadComponent: () =>
      import('./certificate-generation/certificate-generation.page').then(m => m.CertificateGenerationPage),
  },
  {
    path: 'tabs-login/certificate-generation/add-certificate',
    loadComponent: () =>
      import('./certificate-generation/add-certificate.component').then(m => m.AddCertificateComponent),
    providers: [popupAsPage],
    data: inputsWithoutImei,
  },
  {
    path: 'tabs-login/custom-certificate',
    loadComponent: () => import('./custom-certificate/custom-certificate.page').then(m => m.CustomCertificatePage),
  },
  {
    path: 'tabs-login/custom-certificate/create-certificates',
    loadComponent: () =>
      import('./custom-certificate/create-certificate.component').then(m => m.CreateCertificateComponent),
    providers: [popupAsPage],
    data: inputsWithoutImei,
  },
];
