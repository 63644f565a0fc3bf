import { computed, inject, Injectable } from '@angular/core';
import { RedirectFunction } from '@angular/router';
import { edition } from '@env/editions';
import { menu } from '@app/menu';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';

/** The page that a user's work begins with, and that many screens lead to when they are done. */
@Injectable({ providedIn: 'root' })
export class Home {
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);

  readonly route = computed(() => {
    const { startsWith } = edition();
    if (this.session.visitor() === 'dealer') return '/tabs-login/new-dashboard';
    if (startsWith === 'children') return '/student-dashboard';
    const page = this.session.text('inItPage') ?? '';
    const wanted = startsWith === 'grid' || page === 'gridView' ? 'Grid view' : page;
    const names = [wanted, 'Dashboard', ...Object.keys(menu)];
    const name = names.find(name => this.rights.may(name) && menu[name]?.route);
    return name ? menu[name].route : '/tabs/members/dashboard';
  });
}

export const ownHome: RedirectFunction = () => inject(Home).route();
