import { inject, Injectable } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Overlays } from './overlays';

interface MenuEntry {
  label: string;
  icon?: string;
  /** Only makes the entry red. Any confirmation prompt is up to `run`. */
  isDestructive?: boolean;
  run: () => void;
}

/** Opens menus at the bottom of the screen, for when there isn't enough room for all the buttons. */
@Injectable({ providedIn: 'root' })
export class Menus {
  private readonly overlays = inject(Overlays);
  private readonly actionSheets = inject(ActionSheetController);

  async open(header: string, entries: readonly MenuEntry[]) {
    // Leave out the icons unless every entry has one. Otherwise the labels wouldn't line up.
    const haveAllIcons = entries.every(({ icon }) => icon);
    const buttons = entries.map(({ label, icon, isDestructive }, index) => ({
      text: label,
      icon: haveAllIcons ? icon : undefined,
      role: isDestructive ? 'destructive' : undefined,
      data: index,
    }));
    const createActionSheet = () =>
      this.actionSheets.create({ header, buttons: [...buttons, { text: 'Cancel', role: 'cancel' }] });
    const closesOnNavigation = () => true;
    // `Menus` only serves as a key here, so that a double click doesn't open two menus.
    const { data: chosenIndex } = await this.overlays.show<number>(Menus, createActionSheet, closesOnNavigation);
    if (chosenIndex !== undefined) entries[chosenIndex].run();
  }
}
