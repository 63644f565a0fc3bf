import { computed, inject, Injectable, signal } from '@angular/core';
import { phoneLayout } from './phone/device';
import { Session } from './session/session';

/** State of the side menu, which is a drawer on phones and a column on desktops. */
@Injectable({ providedIn: 'root' })
export class SideMenu {
  private readonly session = inject(Session);

  readonly open = signal(false);
  /** The company's logo, or the edition's own logo if the login has stored one. */
  readonly logo = computed(() => {
    const isFromFleetManagement = this.session.getText('fmslogin') === 'FMS';
    return this.session.getText(isFromFleetManagement ? 'fmslogo' : 'companyLogo');
  });

  constructor() {
    // Rotating a phone may switch to the column layout, where an open drawer would block the page behind it.
    phoneLayout.addEventListener('change', () => this.open.set(false));
  }
}
