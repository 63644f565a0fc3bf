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
const normalize = (text: string) => text.toLowerCase().replace(/[^\p{L}\d ]/gu, '');

/** A menu with more entries than this has a search field. */
const maxEntriesWithoutSearch = 30;

/** Matches tablets and laptops with a zoomed page. */
const narrowDesktop = matchMedia('(max-width: 1199px)');

/** Marks navigations that start in this menu. Set as `info`, which survives the question about unsaved changes. */
const fromMenu = 'menu';

/** The side menu with all pages that the user has the right to open. */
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
  protected readonly labelOf = getMenuLabel;

  private readonly allowed = computed(() => Object.keys(menu).filter(name => this.rights.can(name)));
  private readonly names = computed(() => this.allowed().filter(name => !logOutNames.includes(name)));
  protected readonly logOutName = computed(() => logOutNames.find(name => this.allowed().includes(name)));
  protected readonly isLong = computed(() => this.names().length > maxEntriesWithoutSearch);

  private readonly isNarrow = signal(narrowDesktop.matches);
  /**
   * Whether the menu shows icons only. A long menu always shows its labels, because users can't remember that many
   * icons.
   */
  protected readonly folded = linkedSignal(() => this.isNarrow() && !this.isLong());

  protected readonly searchText = signal('');
  protected readonly areas = computed(() => {
    const words = this.searchText().trim().split(/\s+/).map(normalize);
    return groupByArea(
      this.names().filter(name =>
        words.every(word => normalize(`${menu[name].area} ${getMenuLabel(name)}`).includes(word)),
      ),
    );
  });

  private readonly foldedAreas = signal(this.session.getRemembered('foldedAreas') ?? []);

  private readonly address = signal(inject(Location).path());

  /** The current path. Without the query, because a search in a page may change that. */
  private readonly page = computed(() => this.address().split('?')[0]);

  protected readonly selected = computed(() => {
    const address = this.page();
    const entries = this.names().map(name => ({ name, route: menu[name].route.replace(/\/All$/, '') }));
    // Prefer an exact match, because one entry's path may start with another's.
    const current =
      entries.find(({ route }) => address === route) ?? entries.find(({ route }) => address.startsWith(`${route}/`));
    return current?.name;
  });

  /** The login pages have no menu. */
  protected readonly isShown = computed(() => this.allowed().length > 0 && !this.address().endsWith('/login'));

  private readonly nav = viewChild<ElementRef<HTMLElement>>('nav');

  constructor() {
    const app = inject(ApplicationRef);
    this.router.events.pipe(takeUntilDestroyed()).subscribe(event => {
      const isOver = event instanceof NavigationEnd || event instanceof NavigationSkipped;
      if (isOver && this.router.currentNavigation()?.extras.info === fromMenu) this.leadToPage();
      if (!(event instanceof ActivationEnd || event instanceof NavigationEnd)) return;
      this.address.set(this.router.url);
      // Render the new page now. Otherwise the browser would first paint it empty, and its content would jump.
      app.tick();
    });
    narrowDesktop.addEventListener('change', ({ matches }) => this.isNarrow.set(matches));
    onBackButton(passOn => (this.sideMenu.open() ? this.sideMenu.open.set(false) : passOn()), 99);
    // Scroll the selected entry into view. In a long menu it may be hidden, above all after a search.
    afterRenderEffect(() => {
      if (!this.selected() || this.searchText() || phoneLayout.matches) return;
      this.nav()?.nativeElement.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
    });
    let wasShown = false;
    effect(() => {
      this.page();
      // If the menu has just appeared (login, reload), the user hasn't pressed anything that could have lost the focus.
      if (wasShown && this.router.navigated) void this.restoreLostFocus();
      wasShown = untracked(this.isShown);
    });
    let opener: Element | null = null;
    afterRenderEffect(() => {
      if (this.sideMenu.open()) {
        opener = document.activeElement;
        this.nav()?.nativeElement.focus();
      } else if (opener instanceof HTMLElement) {
        opener.focus();
        opener = null;
      }
    });
  }

  protected isOpen(area: string) {
    return !!this.searchText() || !this.foldedAreas().includes(area);
  }

  protected fold(area: string) {
    this.foldedAreas.update(folded => (this.isOpen(area) ? [...folded, area] : folded.filter(each => each !== area)));
    this.session.remember('foldedAreas', this.foldedAreas());
  }

  /** Opens the search result if there is only one, or if the search text is the full name of exactly one entry. */
  protected openFound() {
    const found = this.areas().flatMap(({ names }) => names);
    const named = found.filter(name => normalize(getMenuLabel(name)) === normalize(this.searchText().trim()));
    const [entry, ...others] = named.length ? named : found;
    if (entry && !others.length) this.open(entry);
  }

  protected open(name: string) {
    this.session.remove('modalFilterData');
    this.session.write('pageSelector', name);
    this.sideMenu.open.set(false);
    this.searchText.set('');
    if (logOutNames.includes(name)) return void this.askToLogOut();
    if (name === 'Map view') this.session.write('statusChanger', 'All');
    void this.router.navigateByUrl(menu[name].route, { info: fromMenu });
  }

  /** Focuses the page, so that screen readers announce it, unless one of its fields already has the focus. */
  protected leadToPage() {
    setTimeout(() => document.querySelector<HTMLElement>('main:not(:focus-within)')?.focus());
  }

  /**
   * Focuses the new page if the focused element was removed with the old one. Tab would otherwise start at the menu.
   */
  private async restoreLostFocus() {
    // A page that handles several URLs renders its change a moment later.
    await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)));
    if ((await this.overlays.hasLostFocus(this.host)) && this.isShown()) this.leadToPage();
  }

  private async askToLogOut() {
    const message = `Are you sure you want to logout from ${this.session.user().companyId} login`;
    if (await this.questions.ask({ header: 'Log out', message })) await this.fleetSession.end();
  }
}
