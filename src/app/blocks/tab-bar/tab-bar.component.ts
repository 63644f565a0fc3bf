import { Component, computed, inject, input } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';

interface Tab {
  name: string;
  icon: string;
  route: string;
}

/** The pages that somebody changes between all the time, at the thumb. */
@Component({
  selector: 'app-tab-bar',
  imports: [IonIcon, RouterLink],
  template: `
    <nav aria-label="Tabs">
      @for (tab of tabs(); track tab.name) {
        <a
          [routerLink]="tab.route"
          [class.current]="tab === current()"
          [attr.aria-current]="tab === current() ? 'page' : null"
        >
          <ion-icon [name]="tab.icon" aria-hidden="true" />
          {{ tab.name }}
        </a>
      }
    </nav>
  `,
  styleUrl: './tab-bar.component.css',
})
export class TabBarComponent {
  private readonly router = inject(Router);

  readonly tabs = input.required<readonly Tab[]>();

  /** A tab that is pressed lights up at once, while its page is still on its way. */
  protected readonly current = computed(() => {
    const { extractedUrl: next } = this.router.currentNavigation() ?? {};
    const [address] = (next ? this.router.serializeUrl(next) : this.router.url).split('?');
    return this.tabs().find(({ route }) => `${address}/`.startsWith(`${route}/`));
  });
}
