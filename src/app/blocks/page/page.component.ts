import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Session } from '@app/services/session/session';
import { SideMenu } from '@app/services/side-menu';

/**
 * The frame of every page: a slim bar with the company's logo, the title and what the page can do (elements
 * marked `bar`), and beneath it the page. With `fills` the content gets the whole height and scrolls by itself.
 */
@Component({
  selector: 'app-page',
  imports: [IonIcon],
  template: `
    <header>
      @if (hasMenu()) {
        <button type="button" class="icon-button menu" aria-label="Menu" (click)="menu.open.set(true)">
          <ion-icon name="menu-outline" aria-hidden="true" />
        </button>
      }
      @if (back()) {
        <button type="button" class="icon-button" aria-label="Back" (click)="left.emit()">
          <ion-icon name="arrow-back-outline" aria-hidden="true" />
        </button>
      }
      @if (logo()) {
        <img [src]="logo()" alt="" />
      }
      <h1>{{ heading() }}</h1>
      <div class="actions"><ng-content select="[bar]" /></div>
    </header>
    <main [class.fills]="fills()"><ng-content /></main>
  `,
  styleUrl: './page.component.css',
})
export class PageComponent {
  private readonly session = inject(Session);
  protected readonly menu = inject(SideMenu);

  readonly heading = input.required<string>();
  /** Shows a back arrow, which emits `left`. */
  readonly back = input(false, { transform: booleanAttribute });
  readonly left = output();
  readonly fills = input(false, { transform: booleanAttribute });

  /** Whoever came by a trip link has none. */
  protected readonly hasMenu = computed(() => !!this.session.data('mainMenu'));
  /** Whoever came from the fleet management system sees that one's logo. */
  protected readonly logo = computed(() =>
    this.session.text(this.session.text('fmslogin') === 'FMS' ? 'fmslogo' : 'companyLogo'),
  );
}
