import { Injectable, signal } from '@angular/core';

/** How the side menu stands: a drawer on phones, a column that folds to a rail on desktops. */
@Injectable({ providedIn: 'root' })
export class SideMenu {
  readonly open = signal(false);
  readonly folded = signal(false);
}
