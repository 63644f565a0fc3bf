import { Component } from '@angular/core';
import { RouterLink, RouterLinkActive, RouterOutlet } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { menu } from '@app/menu';

const tabs = ['Dashboard', 'Map view', 'Grid view', 'Alerts'];

/** The frame of the live screens. On phones their tabs stand at the thumb; on desktops the side menu has them. */
@Component({
  selector: 'app-tabs',
  imports: [IonIcon, RouterLink, RouterLinkActive, RouterOutlet],
  template: `
    <div><router-outlet /></div>
    <nav aria-label="Tabs">
      @for (tab of tabs; track tab.name) {
        <a [routerLink]="tab.route" routerLinkActive="current" ariaCurrentWhenActive="page">
          <ion-icon [name]="tab.icon" aria-hidden="true" />
          {{ tab.name }}
        </a>
      }
    </nav>
  `,
  styleUrl: './tabs.page.css',
})
export class TabsPage {
  protected readonly tabs = tabs.map(name => ({ name, ...menu[name] }));
}
