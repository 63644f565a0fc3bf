import { Component } from '@angular/core';
import { RouterLink, RouterOutlet } from '@angular/router';
import { environment } from '@env/environment';

/**
 * Layout for the login and sign-up pages, and for the dashboards under `/tabs-login/members`. On the dealer portal, it
 * also has links to switch between the "User" and "Dealer" logins.
 */
@Component({
  selector: 'app-tabs-login',
  imports: [RouterLink, RouterOutlet],
  template: `
    @if (isDealerPortal) {
      <nav aria-label="Login">
        <a routerLink="/tabs-login/members/login" [state]="{ isChosen: true }">User</a>
        <a [href]="'https://' + dealerPortal" target="_blank" rel="noopener">Dealer</a>
      </nav>
    }
    <div><router-outlet /></div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    nav {
      display: flex;
      justify-content: center;
      gap: 24px;
      padding: 8px;
      background: var(--surface);
    }

    div {
      flex: 1;
      min-height: 0;
    }
  `,
})
export class TabsLoginPage {
  protected readonly dealerPortal = environment.host.dealerPortal;
  protected readonly isDealerPortal = location.hostname === this.dealerPortal;
}
