import { computed, inject, Injectable } from '@angular/core';
import { edition } from '@env/editions';
import { parseJson } from '../json';
import { kindOf } from '../live/vehicle-outlines';
import { usualActions } from './login-response';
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

  /** By the vehicles' kinds as the live records have them. */
  private readonly cards = computed(() => {
    const cards = parseJson<Record<string, string[] | null>>(this.session.data('loginData')?.[1].cardmenu);
    return cards && Object.fromEntries(Object.entries(cards).map(([kind, names]) => [kindOf(kind), names]));
  });

  can(name: string) {
    return this.names().has(name);
  }

  /** The actions on a vehicle, by its kind. Whoever may immobilize it may watch it too. */
  cardActions(icon: string | undefined) {
    const cards = this.cards() ?? { ASSETS: usualActions };
    const own = cards[icon ?? ''];
    const names = own?.length ? own : (cards['ASSETS'] ?? []);
    return [...new Set(names.flatMap(name => (name === 'Immobilize' ? [name, 'Watch mode'] : name)))];
  }

  /** Whether the kind of vehicle has actions of its own. */
  hasOwnCard(icon: string) {
    return icon in (this.cards() ?? {});
  }
}
