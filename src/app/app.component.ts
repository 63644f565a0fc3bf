import { Component, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { fetchAhead } from './fetch-ahead';
import { AuthenticationService } from './services/session/authentication.service';
import { FleetSession } from './services/session/fleet-session';
import { onBackButton } from './services/phone/back-button';
import { SideMenu } from './services/side-menu';
import { applyEditionLook } from './shell/edition-look';
import { handleChunkLoadErrors } from './shell/missing-parts';
import { ProgressBarComponent } from './shell/progress-bar.component';
import { SideMenuComponent } from './shell/side-menu/side-menu.component';
import { StartPages } from './shell/start-pages';
import { TripLinks } from './shell/trip-links';
import { UpdatePrompt } from './shell/update-prompt';

/** Root component: the side menu and the current page. */
@Component({
  selector: 'app-root',
  imports: [IonApp, ProgressBarComponent, RouterOutlet, SideMenuComponent],
  template: `
    <ion-app>
      <app-progress-bar />
      <app-side-menu />
      <div class="page" [inert]="menu.open()">
        @if (!tripLinks.isChecking()) {
          <router-outlet />
        }
      </div>
    </ion-app>
  `,
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly startPages = inject(StartPages);
  protected readonly menu = inject(SideMenu);
  protected readonly tripLinks = inject(TripLinks);
  private readonly updates = inject(UpdatePrompt);

  constructor() {
    applyEditionLook();
    // Low priority, so that pages can handle the back button themselves.
    onBackButton(() => history.back(), 1);
    handleChunkLoadErrors();
    fetchAhead();
    this.initializeApp(inject(AuthenticationService), inject(FleetSession));
  }

  private initializeApp({ authenticationState }: AuthenticationService, fleetSession: FleetSession) {
    void this.tripLinks.check();
    fleetSession.resume();
    authenticationState.subscribe(state => {
      this.startPages.open(state);
      // Let the page send its requests first.
      setTimeout(() => {
        void this.startPages.refresh();
        void this.updates.offer();
      });
    });
  }
}
