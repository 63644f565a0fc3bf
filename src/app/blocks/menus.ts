import { inject, Injectable } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Overlays } from './overlays';

interface MenuChoice {
  label: string;
  icon?: string;
  /** Looks like what it does. */
  removes?: boolean;
  run: () => void;
}

/** A list of things to do, at the thumb, where there is no room for their buttons. */
@Injectable({ providedIn: 'root' })
export class Menus {
  private readonly overlays = inject(Overlays);
  private readonly sheets = inject(ActionSheetController);

  async open(header: string, choices: readonly MenuChoice[]) {
    // One icon alone would push its label out of line.
    const haveIcons = choices.every(({ icon }) => icon);
    const buttons = choices.map(({ label, icon, removes }, data) => ({
      text: label,
      icon: haveIcons ? icon : undefined,
      role: removes ? 'destructive' : undefined,
      data,
    }));
    const create = () => this.sheets.create({ header, buttons: [...buttons, { text: 'Cancel', role: 'cancel' }] });
    const { data } = await this.overlays.show<number>(Menus, create, () => true);
    if (data !== undefined) choices[data].run();
  }
}
