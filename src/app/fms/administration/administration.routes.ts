import { Routes } from '@angular/router';

export const administrationRoutes: Routes = [];
