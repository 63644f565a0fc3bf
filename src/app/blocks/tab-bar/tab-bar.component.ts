import { Component, input } from '@angular/core';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';

interface Tab {
  name: string;
  icon: string;
  route: string;
}

/** The pages that somebody changes between all the time, at the thumb. */
@Component({
  selector: 'app-tab-bar',
  imports: [IonIcon, RouterLink, RouterLinkActive],
  template: `
    <nav aria-label="Tabs">
      @for (tab of tabs(); track tab.name) {
        <a [routerLink]="tab.route" routerLinkActive="current" ariaCurrentWhenActive="page">
          <ion-icon [name]="tab.icon" aria-hidden="true" />
          {{ tab.name }}
        </a>
      }
    </nav>
  `,
  styleUrl: './tab-bar.component.css',
})
export class TabBarComponent {
  readonly tabs = input.required<readonly Tab[]>();
}
