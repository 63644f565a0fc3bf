import { Routes } from '@angular/router';

/** The screens of school transport. */
export const sktRoutes: Routes = [];
