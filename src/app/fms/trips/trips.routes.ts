import { Routes } from '@angular/router';

export const tripsRoutes: Routes = [];
