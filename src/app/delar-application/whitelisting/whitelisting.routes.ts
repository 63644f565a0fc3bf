import { Routes } from '@angular/router';

export const whitelistingRoutes: Routes = [];
