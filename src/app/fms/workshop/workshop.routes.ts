import { Routes } from '@angular/router';

export const workshopRoutes: Routes = [];
