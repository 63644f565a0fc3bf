import { Location } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Home } from '@app/services/session/home';
import { Session } from '@app/services/session/session';
import { SideMenu } from '@app/services/side-menu';
import { setPageTitle } from './page-title';

/** The pages that most people's work begins with. */
const homes = /^\/(tabs|tabs-login\/(members|new-dashboard)|student-(dashboard|details)|fms-dashboard)(\/|$)/;

/**
 * The frame of every page: a slim bar with the title and what the page can do (elements marked `bar`), and beneath it
 * the page. With `fills` the content gets the whole height and scrolls by itself. Every page but the homes has a back
 * arrow.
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
      } @else if (menu.logo()) {
        <img [src]="menu.logo()" alt="" />
      }
      @if (hasBack()) {
        <button type="button" class="icon-button" aria-label="Back" (click)="leave()">
          <ion-icon name="arrow-back-outline" aria-hidden="true" />
        </button>
      }
      <h1>{{ heading() }}</h1>
      <div class="actions"><ng-content select="[bar]" /></div>
    </header>
    <main #content [tabindex]="fills() ? -1 : 0" [attr.aria-label]="heading()" [class]="fills() ? 'fills' : width()">
      <ng-content />
    </main>
  `,
  styleUrl: './page.component.css',
})
export class PageComponent {
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  protected readonly menu = inject(SideMenu);

  readonly heading = input.required<string>();
  /** Tells the browser's tab apart from those of other pages about the same vehicle. */
  readonly titleSuffix = input('');
  /** Where the arrow leads, if not to the page before. */
  readonly back = input<string>();
  readonly fills = input(false, { transform: booleanAttribute });
  /** How far the content spreads: as a form, as something to read, or over the whole page. */
  readonly width = input<'form' | 'reading' | 'full'>('full');
  /** How far down people were on a page that is shown `asLeft`. It waits until what stands there has come. */
  readonly scrollState = input<{ top: number }>();

  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly hasMenu = computed(() => !!this.session.data('mainMenu'));

  private readonly isHome = homes.test(this.router.url) || this.router.url === inject(Home).route();
  /** A page that is just being opened does not count as the last one yet. */
  private readonly isFirst = !(this.router.currentNavigation()
    ? this.router.lastSuccessfulNavigation()
    : this.router.lastSuccessfulNavigation()?.previousNavigation);
  /** Whoever came by a trip link has nothing else to see. */
  protected readonly hasBack = computed(() => !!this.back() || (!this.isHome && this.session.visitor() !== 'tripLink'));

  constructor() {
    setPageTitle(() => [this.heading(), this.titleSuffix()].filter(Boolean).join(' – '));
    let isThere = false;
    afterRenderEffect(() => {
      const place = this.scrollState();
      if (!place || isThere) return;
      isThere = true;
      const content = this.content().nativeElement;
      // Whoever has scrolled meanwhile is at work already.
      if (!content.scrollTop) content.scrollTop = place.top;
      content.addEventListener('scroll', () => (place.top = content.scrollTop));
    });
  }

  protected leave() {
    const address = this.back() ?? (this.isFirst ? '/dashboard' : undefined);
    if (address) void this.router.navigateByUrl(address);
    else this.location.back();
  }
}
