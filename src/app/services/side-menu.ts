import { computed, inject, Injectable, signal } from '@angular/core';
import { phoneLayout } from './phone/device';
import { Session } from './session/session';

/** How the side menu stands: a drawer on phones, a column on desktops. */
@Injectable({ providedIn: 'root' })
export class SideMenu {
  private readonly session = inject(Session);

  readonly open = signal(false);
  /** Whoever came from the fleet management system sees that one's logo. */
  readonly logo = computed(() =>
    this.session.text(this.session.text('fmslogin') === 'FMS' ? 'fmslogo' : 'companyLogo'),
  );

  constructor() {
    // A phone on its side may have room for the column. An open drawer would keep the page behind it out of reach.
    phoneLayout.addEventListener('change', () => this.open.set(false));
  }
}
