import { Routes } from '@angular/router';

/** The screens of the fleet management edition. */
export const fmsRoutes: Routes = [];
