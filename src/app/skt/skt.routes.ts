import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

/** Router configuration for the school transport pages. */
export const sktRoutes: Routes = [
  {
    path: 'student-details',
    loadComponent: () => import('./student/student-details/student-details.page').then(m => m.StudentDetailsPage),
  },
  {
    path: 'student-addtional',
    loadComponent: () =>
      import('./student/student-addtional/student-addtional.component').then(m => m.StudentAddtionalComponent),
    providers: [popupAsPage],
  },
  {
    path: 'student-class-additional',
    loadComponent: () =>
      import('./student/student-class-additional/student-class-additional.component').then(
        m => m.StudentClassAdditionalComponent,
      ),
    providers: [popupAsPage],
  },
  { path: 'skt-excell', loadComponent: () => import('./skt-excell/skt-excell.page').then(m => m.SktExcellPage) },
  {
    path: 'excel-validation',
    loadComponent: () => import('./excel-validation/excel-validation.page').then(m => m.ExcelValidationPage),
  },
  {
    path: 'parent-table',
    loadComponent: () => import('./parent/parent-table/parent-table.page').then(m => m.ParentTablePage),
  },
  {
    path: 'class-table',
    loadComponent: () => import('./classes/class-table/class-table.page').then(m => m.ClassTablePage),
  },
  { path: 'gate-table', loadComponent: () => import('./gate/gate-table/gate-table.page').then(m => m.GateTablePage) },
  { path: 'tag-table', loadComponent: () => import('./tag/tag-table/tag-table.page').then(m => m.TagTablePage) },
  {
    path: 'school-enable',
    loadComponent: () => import('./days/school-enable/school-enable.page').then(m => m.SchoolEnablePage),
  },
  {
    path: 'broadcast-sms',
    loadComponent: () => import('./messages/broadcast-sms/broadcast-sms.page').then(m => m.BroadcastSmsPage),
  },
  {
    path: 'route-trip',
    loadComponent: () => import('./route/route-trip/route-trip.page').then(m => m.RouteTripPage),
  },
];
