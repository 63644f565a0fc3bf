import { computed, inject, Injectable } from '@angular/core';
import { edition } from '@env/editions';
import { parseJson } from '../json';
import { Session } from './session';

/** What the server lets the user see and do. The app merely hides the rest. */
@Injectable({ providedIn: 'root' })
export class Rights {
  private readonly session = inject(Session);

  /** The names of menu entries, and of rights such as "Delete". */
  private readonly names = computed(() => {
    const dropped = edition().dropsDealerMenus && this.session.visitor() === 'dealer';
    const left = dropped ? (this.session.data('esimremovemenu') ?? []) : [];
    return new Set(this.session.data('mainMenu')?.filter(name => !left.includes(name)));
  });

  private readonly cards = computed(
    () => parseJson<Record<string, string[]>>(this.session.data('loginData')?.[1].cardmenu) ?? {},
  );

  may(name: string) {
    return this.names().has(name);
  }

  /** The actions on a vehicle, by its kind. */
  cardActions(icon: string | undefined) {
    const own = this.cards()[icon ?? ''];
    return own?.length ? own : (this.cards()['ASSETS'] ?? []);
  }

  /** Whether the kind of vehicle has actions of its own. */
  hasOwnCard(icon: string) {
    return icon in this.cards();
  }
}
