import { computed, inject, Injectable } from '@angular/core';
import { edition } from '@env/editions';
import { parseJson } from '../json';
import { getVehicleKind } from '../live/vehicle-outlines';
import { isRecord } from '../server/response-meaning';
import { defaultActions } from './login-response';
import { Session } from './session';

/** Key in the card menu. Its actions apply to all kinds of vehicles that have no list of their own. */
const anyKind = 'ASSETS';

/** Returns a list from the card menu, or the default actions if the server has sent something else in its place. */
function readActions(actions: unknown): string[] {
  if (Array.isArray(actions)) return actions;
  return actions ? defaultActions : [];
}

/** The user's rights. The app only hides what they don't allow, and the servers can't enforce them. */
@Injectable({ providedIn: 'root' })
export class Rights {
  private readonly session = inject(Session);

  /** The names of the menu entries that the user may open, and of the user's other rights, such as "Delete". */
  private readonly names = computed(() => {
    const hidesEntries = edition().hidesDealerMenuEntries && this.session.visitor() === 'dealer';
    const hiddenNames = hidesEntries ? (this.session.getData('esimremovemenu') ?? []) : [];
    return new Set(this.session.getData('mainMenu')?.filter(name => !hiddenNames.includes(name)));
  });

  /**
   * The company's card menu, which contains the actions for each kind of vehicle. The kinds are written as in
   * `LiveRecord.icon`. `undefined` if the company has no card menu.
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

  /** Returns the actions that are allowed for a kind of vehicle. The right to immobilize includes the watch mode. */
  cardActions(icon: string | undefined) {
    const actionsByKind = this.actionsByKind() ?? { [anyKind]: defaultActions };
    const ownActions = actionsByKind[icon ?? ''];
    const actions = ownActions?.length ? ownActions : (actionsByKind[anyKind] ?? []);
    const actionsWithWatchMode = actions.flatMap(name => (name === 'Immobilize' ? [name, 'Watch mode'] : [name]));
    return [...new Set(actionsWithWatchMode)];
  }

  /** Whether the company has its own list of actions for this kind of vehicle. */
  hasOwnCard(icon: string) {
    return icon in (this.actionsByKind() ?? {});
  }
}
