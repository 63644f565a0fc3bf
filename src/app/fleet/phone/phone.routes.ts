import { Routes } from '@angular/router';

export const phoneRoutes: Routes = [
  {
    path: 'poc-geolocation',
    loadComponent: () => import('./poc-geolocation/poc-geolocation.page').then(m => m.PocGeolocationPage),
  },
  { path: 'camera-list', loadComponent: () => import('./camera/camera.page').then(m => m.CameraPage) },
  { path: 'add-camera', loadComponent: () => import('./camera/add-camera.page').then(m => m.AddCameraPage) },
  { path: 'home', loadComponent: () => import('./home/home.page').then(m => m.HomePage) },
  { path: 'list', loadComponent: () => import('./list/list.page').then(m => m.ListPage) },
];
