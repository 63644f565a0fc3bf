import { Component, inject } from '@angular/core';
import { setPageTitle } from '@app/blocks/page/page-title';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { Session } from '@app/services/session/session';
import { liveTrackPage } from './live-track.page';

/** Returns the message that explains why the trip link couldn't be opened, if there is one. */
function findLinkMessage(session: Session) {
  const navigationState = history.state as { message?: string } | null;
  if (navigationState?.message !== undefined) return navigationState.message;
  // For logged-in users, `inItPage` contains their start page, not a message.
  const isLoggedIn = session.getText('login') === 'true';
  const messageOrStartPage = session.getText('inItPage');
  return isLoggedIn ? '' : messageOrStartPage;
}

/**
 * Landing page for visitors without a working trip link. Shows what went wrong, if we know, and lets them find the trip
 * by its details instead.
 */
@Component({
  selector: 'app-akmessages',
  imports: [liveTrackPage, NodataImageComponent],
  template: `
    <main>
      <app-nodata-image />
      @if (message) {
        <h1>{{ message }}</h1>
      }
      <p>If you know the trip details, you can find the vehicle here.</p>
      <app-live-track />
    </main>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
    }

    main {
      display: grid;
      overflow: auto;
      height: 100%;
      align-content: safe center;
      justify-items: center;
      gap: 16px;
      padding: 16px;
      text-align: center;
    }

    h1 {
      font-size: 20px;
      font-weight: 600;
      line-height: 28px;
    }

    p {
      color: var(--ink-soft);
    }

    app-live-track {
      width: min(100%, 320px);
    }
  `,
})
export class AkmessagesComponent {
  protected readonly message = findLinkMessage(inject(Session));

  constructor() {
    setPageTitle(() => 'Shared trip');
  }
}
