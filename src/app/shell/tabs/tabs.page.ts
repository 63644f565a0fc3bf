import { Component, computed, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { TabBarComponent } from '@app/blocks/tab-bar/tab-bar.component';
import { menu } from '@app/menu';
import { Home } from '@app/services/session/home';
import { Rights } from '@app/services/session/rights';

/** Layout for the live screens. Phones get a tab bar at the bottom, and wider screens use the side menu instead. */
@Component({
  selector: 'app-tabs',
  imports: [RouterOutlet, TabBarComponent],
  template: `
    <div><router-outlet /></div>
    <app-tab-bar [tabs]="tabs()" />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    div {
      flex: 1;
      min-height: 0;
    }

    @media (min-width: 768px) {
      app-tab-bar {
        display: none;
      }
    }
  `,
})
export class TabsPage {
  private readonly home = inject(Home);
  private readonly rights = inject(Rights);

  protected readonly tabs = computed(() =>
    ['Dashboard', 'Map view', 'Grid view', 'Alerts']
      // Keep "Alerts" and the user's start page, even if they're missing from the server's menu list.
      .filter(name => name === 'Alerts' || menu[name].route === this.home.route() || this.rights.can(name))
      .map(name => ({ name, ...menu[name] })),
  );
}
