import { Routes } from '@angular/router';

export const stockRoutes: Routes = [
  {
    path: 'stocks',
    loadComponent: () => import('./stocks/stocks.page').then(m => m.StockAssignPage),
  },
  {
    path: 'tabs-login/stock-uploader',
    loadComponent: () => import('./stock-uploader/stock-uploader.page').then(m => m.StockUploaderPage),
  },
  {
    path: 'tabs-login/dealer-stock-list',
    loadComponent: () => import('./dealer-stock-list/dealer-stock-list.page').then(m => m.DealerStockListPage),
  },
  {
    path: 'tabs-login/inventory-details',
    loadComponent: () => import('./inventory-details/inventory-details.page').then(m => m.InventoryDetailsPage),
  },
  {
    path: 'tabs-login/inventory-details-new',
    loadComponent: () =>
      import('./inventory-details-new/inventory-details-new.page').then(m => m.InventoryDetailsNewPage),
  },
  {
    path: 'tabs-login/dealer-assign',
    loadComponent: () => import('./dealer-assign/dealer-assign.page').then(m => m.DealerAssignPage),
  },
  {
    path: 'tabs-login/dealer-vehicle-assign',
    loadComponent: () =>
      import('./dealer-vehicle-assign/dealer-vehicle-assign.page').then(m => m.DealerVehicleAssignPage),
  },
];
