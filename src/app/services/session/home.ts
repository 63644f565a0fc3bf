import { computed, inject, Injectable } from '@angular/core';
import { RedirectFunction } from '@angular/router';
import { edition } from '@env/editions';
import { menu } from '@app/menu';
import { Rights } from './rights';
import { Session } from './session';

/** Determines the user's start page. Many screens return to it by opening `/dashboard`. */
@Injectable({ providedIn: 'root' })
export class Home {
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);

  readonly route = computed(() => {
    const { startPage } = edition();
    if (this.session.visitor() === 'dealer') return '/tabs-login/new-dashboard';
    if (startPage === 'children') return '/student-dashboard';
    if (startPage === 'grid') return menu['Grid view'].route;

    const initialPage = this.session.getText('inItPage') ?? '';
    const preferredEntry = initialPage === 'gridView' ? 'Grid view' : initialPage;
    const entries = [preferredEntry, 'Dashboard', ...Object.keys(menu)];
    const firstAllowedEntry = entries.find(name => this.rights.can(name) && menu[name]?.route);
    return firstAllowedEntry ? menu[firstAllowedEntry].route : '/tabs/members/dashboard';
  });
}

export const redirectToHome: RedirectFunction = () => inject(Home).route();
