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
import { getHistoryPosition } from '../overlays';
import { ScrollArrowsComponent } from '../scroll-arrows/scroll-arrows.component';
import { setPageTitle } from './page-title';

/** Start pages and the pages under `/tabs`, which need no back arrow. */
const startPages = /^\/(tabs|tabs-login\/(members|new-dashboard)|student-(dashboard|details)|fms-dashboard)(\/|$)/;

/**
 * Page layout with a title bar above the content. Projected elements marked `bar`, such as buttons, go into the title
 * bar. With `fills`, the content gets the whole area below the title bar, without any padding, e.g. for a map or a
 * list.
 */
@Component({
  selector: 'app-page',
  imports: [IonIcon, ScrollArrowsComponent],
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
        <button type="button" class="icon-button" aria-label="Back" (click)="goBack()">
          <ion-icon name="arrow-back-outline" aria-hidden="true" />
        </button>
      }
      <h1>{{ heading() }}</h1>
      <div class="actions"><ng-content select="[bar]" /></div>
    </header>
    <main #content [tabindex]="fills() ? -1 : 0" [attr.aria-label]="heading()" [class]="fills() ? 'fills' : width()">
      <ng-content />
    </main>
    @if (hasScrollArrows()) {
      <app-scroll-arrows reservesSpace [scroller]="content" />
    }
  `,
  styleUrl: './page.component.css',
})
export class PageComponent {
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  protected readonly menu = inject(SideMenu);

  readonly heading = input.required<string>();
  /** Added to the browser tab's title, so that users can tell tabs about the same vehicle apart. */
  readonly titleSuffix = input('');
  /**
   * URL that the back arrow opens. By default, the arrow returns to the previous page, or to the user's start page if
   * going back might leave the app.
   */
  readonly back = input<string>();
  readonly fills = input(false, { transform: booleanAttribute });
  /** Whether to show arrows for scrolling to the top and bottom. For pages that are one long list. */
  readonly hasScrollArrows = input(false, { transform: booleanAttribute });
  /** Limits the content to a comfortable width for a form or for reading. `full` sets no limit. */
  readonly width = input<'form' | 'reading' | 'full'>('full');
  /**
   * Scroll position to restore, from `restorePageState`. Only set this once the content has loaded. The page updates
   * the object as the user scrolls.
   */
  readonly scrollState = input<{ top: number }>();

  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly hasMenu = computed(() => !!this.session.visitor() && !!this.session.getData('mainMenu'));

  private readonly isStartPage = startPages.test(this.router.url) || this.router.url === inject(Home).route();
  /**
   * Whether this is the first page since the app loaded, or the app's first page in the tab's history. If so, going
   * back might leave the app.
   */
  private readonly isFirstPage = !findPreviousNavigation(this.router) || getHistoryPosition(history.state) === 1;
  /** Guests with a trip link get no back arrow, because the link only gives them access to this page. */
  protected readonly hasBack = computed(
    () => !!this.back() || (!this.isStartPage && this.session.visitor() !== 'tripLink'),
  );

  constructor() {
    setPageTitle(() => [this.heading(), this.titleSuffix()].filter(Boolean).join(' – '));
    let isRestored = false;
    afterRenderEffect(() => {
      const scrollState = this.scrollState();
      if (!scrollState || isRestored) return;
      isRestored = true;
      const content = this.content().nativeElement;
      // Don't move the page if the user has already scrolled.
      if (!content.scrollTop) content.scrollTop = scrollState.top;
      content.addEventListener('scroll', () => (scrollState.top = content.scrollTop));
    });
  }

  protected goBack() {
    const url = this.back() ?? (this.isFirstPage ? '/dashboard' : undefined);
    if (url) void this.router.navigateByUrl(url);
    else this.location.back();
  }
}

/** Finds the navigation that opened the previous page, if there was one. */
function findPreviousNavigation(router: Router) {
  const isStillOpening = !!router.currentNavigation();
  const lastNavigation = router.lastSuccessfulNavigation();
  return isStillOpening ? lastNavigation : lastNavigation?.previousNavigation;
}
