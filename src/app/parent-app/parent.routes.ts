import { Routes } from '@angular/router';

/** Routes for parents, who pick one of their children from a list and then see the tabs for that child. */
export const parentRoutes: Routes = [
  {
    path: 'student-dashboard',
    loadComponent: () => import('./student-dashboard/student-dashboard.page').then(m => m.StudentDashboardPage),
  },
  { path: 'student-overview', pathMatch: 'full', redirectTo: '/parent-tab/student-overview' },
  { path: 'student-overview/attendence-report', redirectTo: '/parent-tab/student-overview/attendence-report' },
  {
    path: 'parent-tab',
    loadComponent: () => import('./parent-tab/parent-tab.page').then(m => m.ParentTabPage),
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'routmap' },
      { path: 'routmap', loadComponent: () => import('./rout-map/rout-map.page').then(m => m.RoutMapPage) },
      {
        path: 'student-livetrack',
        loadComponent: () => import('./student-livetrack/student-livetrack.page').then(m => m.StudentLivetrackPage),
      },
      {
        path: 'student-overview',
        pathMatch: 'full',
        loadComponent: () => import('./student-overview/student-overview.page').then(m => m.StudentOverviewPage),
      },
      {
        path: 'student-overview/attendence-report',
        loadComponent: () => import('./attendence-report/attendence-report.page').then(m => m.AttendenceReportPage),
      },
      {
        path: 'alerts',
        loadComponent: () => import('../fleet/live/alerts-tab/alerts-tab.page').then(m => m.AlertsTabPage),
      },
      { path: 'about', loadComponent: () => import('./about/about.page').then(m => m.AboutPage) },
    ],
  },
];
