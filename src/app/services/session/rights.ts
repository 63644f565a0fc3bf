import { computed, inject, Injectable } from '@angular/core';
import { edition } from '@env/editions';
import { parseJson } from '../json';
import { getVehicleKind } from '../live/vehicle-outlines';
import { isRecord } from '../server/response-meaning';
import { defaultActions } from './login-response';
import { Session } from './session';

/** Card menu key for the fallback actions, which apply to every kind of vehicle that has no actions of its own. */
const anyKind = 'ASSETS';

/**
 * Returns a list of actions from the card menu. A missing value becomes an empty list. If the server sent anything
 * else, falls back to the default actions.
 */
function readActions(actions: unknown): string[] {
  if (Array.isArray(actions)) return actions;
  return actions ? defaultActions : [];
}

/** The user's rights. They only determine what the app shows: the servers can't enforce them. */
@Injectable({ providedIn: 'root' })
export class Rights {
  private readonly session = inject(Session);

  /** The names of the menu entries that the user may open, and of other rights, such as "Delete". */
  private readonly names = computed(() => {
    const hidesEntries = edition().hidesDealerMenuEntries && this.session.visitor() === 'dealer';
    const hiddenNames = hidesEntries ? (this.session.getData('esimremovemenu') ?? []) : [];
    return new Set(this.session.getData('mainMenu')?.filter(name => !hiddenNames.includes(name)));
  });

  /**
   * The company's card menu, which lists the actions for each kind of vehicle. The keys match `LiveRecord.icon`.
   * `undefined` if the company has no valid card menu.
   */
  private readonly actionsByKind = computed(() => {
    const cardMenu = parseJson<unknown>(this.session.getData('loginData')?.[1].cardmenu);
    if (!isRecord(cardMenu)) return undefined;
    return Object.fromEntries(
      Object.entries(cardMenu).map(([kind, actions]) => [getVehicleKind(kind), readActions(actions)]),
    );
  });

  can(name: string) {
    return this.names().has(name);
  }

  /**
   * Returns the actions allowed for a kind of vehicle. Users who may immobilize a vehicle may also use the watch mode.
   */
  cardActions(icon: string | undefined) {
    const actionsByKind = this.actionsByKind() ?? { [anyKind]: defaultActions };
    const ownActions = actionsByKind[icon ?? ''];
    const actions = ownActions?.length ? ownActions : (actionsByKind[anyKind] ?? []);
    const actionsWithWatchMode = actions.flatMap(name => (name === 'Immobilize' ? [name, 'Watch mode'] : [name]));
    return [...new Set(actionsWithWatchMode)];
  }

  /** Whether the company's card menu has an entry for this kind of vehicle, even an empty one. */
  hasOwnCard(icon: string) {
    return icon in (this.actionsByKind() ?? {});
  }
}
