import { Component, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { prefetchPages } from './fetch-ahead';
import { AuthenticationService } from './services/session/authentication.service';
import { FleetSession } from './services/session/fleet-session';
import { onBackButton } from './services/phone/back-button';
import { SideMenu } from './services/side-menu';
import { applyEditionLook } from './shell/edition-look';
import { ChunkLoadErrors } from './shell/chunk-load-errors';
import { ProgressBarComponent } from './shell/progress-bar.component';
import { SideMenuComponent } from './shell/side-menu/side-menu.component';
import { StartPageNavigator } from './shell/start-page-navigator';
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
      <div class="page" [inert]="sideMenu.open()">
        @if (!tripLinks.isChecking()) {
          <router-outlet />
        }
      </div>
    </ion-app>
  `,
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly startPageNavigator = inject(StartPageNavigator);
  protected readonly sideMenu = inject(SideMenu);
  protected readonly tripLinks = inject(TripLinks);
  private readonly updatePrompt = inject(UpdatePrompt);

  constructor() {
    applyEditionLook();
    // Low priority, so that pages can handle the back button themselves.
    onBackButton(() => history.back(), 1);
    inject(ChunkLoadErrors).handle();
    prefetchPages();
    this.initializeApp(inject(AuthenticationService), inject(FleetSession));
  }

  private initializeApp({ authenticationState }: AuthenticationService, fleetSession: FleetSession) {
    void this.tripLinks.openTrip();
    fleetSession.resume();
    authenticationState.subscribe(isAuthenticated => {
      this.startPageNavigator.openStartPage(isAuthenticated);
      // Let the page send its requests first.
      setTimeout(() => {
        void this.startPageNavigator.loadInitialPage();
        void this.updatePrompt.offerUpdate();
      });
    });
  }
}
