import { Location, NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  ApplicationRef,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  linkedSignal,
  Signal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivationEnd, NavigationEnd, NavigationSkipped, Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Overlays } from '@app/blocks/overlays';
import { Questions } from '@app/blocks/questions';
import { getMenuLabel, logOutNames, menu, groupByArea } from '@app/menu';
import { onBackButton } from '@app/services/phone/back-button';
import { phoneLayout } from '@app/services/phone/device';
import { FleetSession } from '@app/services/session/fleet-session';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { SideMenu } from '@app/services/side-menu';

/** Ignores case and punctuation, so that "topup" finds "Top-up". */
const normalizeText = (text: string) => text.toLowerCase().replace(/[^\p{L}\d ]/gu, '');

/** Menus with more entries than this get a search field. */
const maxEntriesWithoutSearch = 30;

/** Matches narrow windows, e.g. on tablets or on laptops where the user has zoomed in. */
const narrowDesktop = matchMedia('(max-width: 1199px)');

/**
 * Marks navigations that start in this menu. Passed as the router's `info`, which is kept if the navigation has to wait
 * for the prompt about unsaved changes.
 */
const menuNavigation = 'menu';

/** Just below the priority of popups, so that the back button closes those first. */
const backButtonPriority = 99;

/** The side menu, with the entries that the user has the right to open. */
@Component({
  selector: 'app-side-menu',
  imports: [IonIcon, NgTemplateOutlet],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.css',
  host: { '(document:keydown.escape)': 'sideMenu.open.set(false)' },
})
export class SideMenuComponent {
  private readonly fleetSession = inject(FleetSession);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly overlays = inject(Overlays);
  private readonly questions = inject(Questions);
  private readonly rights = inject(Rights);
  private readonly router = inject(Router);
  protected readonly session = inject(Session);
  protected readonly sideMenu = inject(SideMenu);

  protected readonly menu = menu;
  protected readonly getMenuLabel = getMenuLabel;

  private readonly allowedEntryNames = computed(() => Object.keys(menu).filter(name => this.rights.can(name)));
  private readonly pageEntryNames = computed(() =>
    this.allowedEntryNames().filter(name => !logOutNames.includes(name)),
  );
  protected readonly logOutEntryName = computed(() =>
    logOutNames.find(name => this.allowedEntryNames().includes(name)),
  );
  protected readonly isLongMenu = computed(() => this.pageEntryNames().length > maxEntriesWithoutSearch);

  private readonly isNarrow = signal(narrowDesktop.matches);
  /**
   * Whether the menu only shows icons. Phones ignore this and always show the labels. By default, the menu is collapsed
   * in narrow windows, unless it's long, because users can't remember that many icons.
   */
  protected readonly isCollapsed = linkedSignal(() => this.isNarrow() && !this.isLongMenu());

  protected readonly searchText = signal('');
  /** The entries that match the search, grouped by area. */
  protected readonly areas = computed(() => {
    const searchWords = this.searchText().trim().split(/\s+/).map(normalizeText);
    const isMatch = (name: string) => {
      const entryText = normalizeText(`${menu[name].area} ${getMenuLabel(name)}`);
      return searchWords.every(word => entryText.includes(word));
    };
    return groupByArea(this.pageEntryNames().filter(isMatch));
  });

  private readonly collapsedAreas = signal(this.session.getRemembered('foldedAreas') ?? []);

  private readonly currentUrl = signal(inject(Location).path());
  /** The current URL without its query string, which can change when the user searches within a page. */
  private readonly currentPath = computed(() => this.currentUrl().split('?')[0]);

  protected readonly selectedEntryName = computed(() => {
    const currentPath = this.currentPath();
    // Ignore a trailing "/All" in routes, because the URL of the open page may contain another value there, such as a
    // status.
    const entries = this.pageEntryNames().map(name => ({ name, path: menu[name].route.replace(/\/All$/, '') }));
    // Prefer an exact match, because one entry's path may start with another's.
    const selectedEntry =
      entries.find(({ path }) => currentPath === path) ??
      entries.find(({ path }) => currentPath.startsWith(`${path}/`));
    return selectedEntry?.name;
  });

  /**
   * Whether to show the menu. It's hidden on login pages and for anyone who isn't logged in. Checking
   * `allowedEntryNames` isn't enough: while a visitor signs up, the storage may contain the menu of a dealer who is
   * using another tab.
   */
  protected readonly isShown = computed(
    () => !!this.session.visitor() && this.allowedEntryNames().length > 0 && !this.currentUrl().endsWith('/login'),
  );

  private readonly nav = viewChild<ElementRef<HTMLElement>>('nav');

  constructor() {
    narrowDesktop.addEventListener('change', ({ matches }) => this.isNarrow.set(matches));
    onBackButton(passOn => (this.sideMenu.open() ? this.sideMenu.open.set(false) : passOn()), backButtonPriority);

    const app = inject(ApplicationRef);
    this.router.events.pipe(takeUntilDestroyed()).subscribe(event => {
      const hasEnded = event instanceof NavigationEnd || event instanceof NavigationSkipped;
      if (hasEnded && this.router.currentNavigation()?.extras.info === menuNavigation) this.focusPage();

      const hasNewUrl = event instanceof ActivationEnd || event instanceof NavigationEnd;
      if (!hasNewUrl) return;
      this.currentUrl.set(this.router.url);
      // Render the new page now. Otherwise the browser would first paint it empty, and its content would jump.
      app.tick();
    });

    // Keep the selected entry visible. In a long menu it may be scrolled out of view, especially after a search.
    afterRenderEffect(() => {
      if (!this.selectedEntryName() || this.searchText() || phoneLayout.matches) return;
      this.nav()?.nativeElement.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
    });

    let wasMenuShown = false;
    effect(() => {
      // Read the path just so that this effect runs again for every new page.
      this.currentPath();
      // Leave the focus alone if the menu has only just appeared, e.g. after a login or reload.
      if (wasMenuShown && this.router.navigated) void this.restoreLostFocus();
      wasMenuShown = untracked(this.isShown);
    });

    moveFocusWithDrawer(this.sideMenu.open, this.nav);
  }

  /** During a search, all areas are expanded so that every match is visible. */
  protected isAreaExpanded(area: string) {
    return !!this.searchText() || !this.collapsedAreas().includes(area);
  }

  protected toggleArea(area: string) {
    const otherAreas = this.collapsedAreas().filter(collapsedArea => collapsedArea !== area);
    this.collapsedAreas.set(this.isAreaExpanded(area) ? [...this.collapsedAreas(), area] : otherAreas);
    this.session.remember('foldedAreas', this.collapsedAreas());
  }

  /** Opens the search result if there is only one, or if the search text is the full name of exactly one entry. */
  protected openSearchResult() {
    const searchText = normalizeText(this.searchText().trim());
    const matches = this.areas().flatMap(({ names }) => names);
    const exactMatches = matches.filter(name => normalizeText(getMenuLabel(name)) === searchText);
    const candidates = exactMatches.length ? exactMatches : matches;
    if (candidates.length === 1) this.openEntry(candidates[0]);
  }

  protected openEntry(name: string) {
    this.resetVehicleFilters(name);
    this.sideMenu.open.set(false);
    this.searchText.set('');
    if (logOutNames.includes(name)) void this.askToLogOut();
    else void this.router.navigateByUrl(menu[name].route, { info: menuNavigation });
  }

  private resetVehicleFilters(name: string) {
    this.session.remove('modalFilterData');
    // We never read these keys ourselves, but code outside this repository may.
    this.session.write('pageSelector', name);
    if (name === 'Map view') this.session.write('statusChanger', 'All');
  }

  /** Focuses the page so that screen readers announce it, unless the focus is already inside it. */
  protected focusPage() {
    setTimeout(() => document.querySelector<HTMLElement>('main:not(:focus-within)')?.focus());
  }

  /**
   * Focuses the new page if the focused element disappeared with the old one. Otherwise, pressing Tab would start from
   * the menu.
   */
  private async restoreLostFocus() {
    // Wait a moment, because a page that handles both the old and the new URL renders the change slightly later.
    await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)));
    const hasLostFocus = await this.overlays.hasLostFocus(this.host);
    if (hasLostFocus && this.isShown()) this.focusPage();
  }

  private async askToLogOut() {
    const message = `Are you sure you want to logout from ${this.session.user().companyId} login`;
    if (await this.questions.ask({ header: 'Log out', message })) await this.fleetSession.end();
  }
}

/** Moves the focus into the menu when it opens on a phone, and back when it closes. */
function moveFocusWithDrawer(isOpen: Signal<boolean>, nav: Signal<ElementRef<HTMLElement> | undefined>) {
  let previousFocus: Element | null = null;
  afterRenderEffect(() => {
    if (isOpen()) {
      previousFocus = document.activeElement;
      nav()?.nativeElement.focus();
    } else if (previousFocus instanceof HTMLElement) {
      previousFocus.focus();
      previousFocus = null;
    }
  });
}
