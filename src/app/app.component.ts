import { Component, inject } from '@angular/core';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { prefetchPages } from './fetch-ahead';
import { warnAboutUnknownMenuNames } from './menu-warning';
import { reloadApp } from './services/page-unload';
import { AuthenticationService } from './services/session/authentication.service';
import { FleetSession } from './services/session/fleet-session';
import { Session } from './services/session/session';
import { onBackButton } from './services/phone/back-button';
import { SideMenu } from './services/side-menu';
import { applyEditionLook } from './shell/edition-look';
import { handleChunkLoadErrors } from './shell/chunk-load-errors';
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
        @if (!tripLinks.isOpeningTrip()) {
          <router-outlet />
        }
      </div>
    </ion-app>
  `,
  styleUrl: './app.component.css',
})
export class AppComponent {
  protected readonly sideMenu = inject(SideMenu);
  protected readonly tripLinks = inject(TripLinks);

  constructor() {
    applyEditionLook();
    // Fallback for pages that don't handle the back button themselves, hence the low priority.
    onBackButton(() => history.back(), 1);
    handleChunkLoadErrors();
    prefetchPages();
    warnAboutUnknownMenuNames();
    this.initializeApp();
  }

  private initializeApp() {
    const startPageNavigator = inject(StartPageNavigator);
    const updatePrompt = inject(UpdatePrompt);
    const { authenticationState } = inject(AuthenticationService);
    const fleetSession = inject(FleetSession);

    const session = inject(Session);
    inject(Router).events.subscribe(event => {
      // Don't reload login pages, because the user may want to use a different account in this tab.
      const hasOpenedPage = event instanceof NavigationEnd && !event.urlAfterRedirects.startsWith('/tabs-login/');
      if (!hasOpenedPage) return;
      if (session.needsReload()) reloadApp();
      else session.adoptStoredSession();
    });

    void this.tripLinks.openTripIfRequested();
    fleetSession.reconnectSocket();
    const sendLessUrgentRequests = () => {
      void startPageNavigator.loadStartPageSetting();
      void updatePrompt.offerUpdate();
    };
    authenticationState.subscribe(isAuthenticated => {
      startPageNavigator.openStartPage(isAuthenticated);
      // Let the page send its requests first.
      setTimeout(sendLessUrgentRequests);
    });
  }
}
