import { computed, inject, Injectable } from '@angular/core';
import { edition } from '@env/editions';
import { parseJson } from '../json';
import { getVehicleKind } from '../live/vehicle-outlines';
import { usualActions } from './login-response';
import { Session } from './session';

/** The user's rights. The server enforces them; the app only hides what isn't allowed. */
@Injectable({ providedIn: 'root' })
export class Rights {
  private readonly session = inject(Session);

  /** The names of menu entries, and of rights such as "Delete". */
  private readonly names = computed(() => {
    const hidesEntries = edition().dropsDealerMenus && this.session.visitor() === 'dealer';
    const hiddenNames = hidesEntries ? (this.session.getData('esimremovemenu') ?? []) : [];
    return new Set(this.session.getData('mainMenu')?.filter(name => !hiddenNames.includes(name)));
  });

  /** Kind of vehicle, written as in `LiveRecord.icon` → its actions. */
  private readonly cards = computed(() => {
    const cards = parseJson<Record<string, string[] | null>>(this.session.getData('loginData')?.[1].cardmenu);
    return cards && Object.fromEntries(Object.entries(cards).map(([kind, names]) => [getVehicleKind(kind), names]));
  });

  can(name: string) {
    return this.names().has(name);
  }

  /** Returns the actions that are allowed for a kind of vehicle. The right to immobilize includes the watch mode. */
  cardActions(icon: string | undefined) {
    const cards = this.cards() ?? { ASSETS: usualActions };
    const ownActions = cards[icon ?? ''];
    const names = ownActions?.length ? ownActions : (cards['ASSETS'] ?? []);
    return [...new Set(names.flatMap(name => (name === 'Immobilize' ? [name, 'Watch mode'] : name)))];
  }

  /** Whether the company has its own list of actions for this kind of vehicle. */
  hasOwnCard(icon: string) {
    return icon in (this.cards() ?? {});
  }
}
