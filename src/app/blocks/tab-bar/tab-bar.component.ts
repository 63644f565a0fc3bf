import { Component, computed, inject, input } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';

interface Tab {
  name: string;
  icon: string;
  route: string;
}

/** Tab bar at the bottom of the screen, for switching between pages. */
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

  /**
   * The tab to highlight. It changes as soon as the next page starts loading, so that users see right away that their
   * tap has worked.
   */
  protected readonly current = computed(() => {
    const { extractedUrl: nextUrl } = this.router.currentNavigation() ?? {};
    const [path] = (nextUrl ? this.router.serializeUrl(nextUrl) : this.router.url).split('?');
    return this.tabs().find(({ route }) => `${path}/`.startsWith(`${route}/`));
  });
}
