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

/** Menus at the bottom of the screen, for pages without room for all their buttons. */
@Injectable({ providedIn: 'root' })
export class Menus {
  private readonly overlays = inject(Overlays);
  private readonly actionSheets = inject(ActionSheetController);

  async open(header: string, entries: readonly MenuEntry[]) {
    // Labels line up only if all entries have an icon or none has.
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
    // `Menus` is only a key, which prevents a double click from opening two menus.
    const { data: chosenIndex } = await this.overlays.show<number>(Menus, createActionSheet, closesOnNavigation);
    if (chosenIndex !== undefined) entries[chosenIndex].run();
  }
}
