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
import { labelOf, logOutNames, menu, underHeadings } from '@app/menu';
import { onBackButton } from '@app/services/phone/back-button';
import { phoneLayout } from '@app/services/phone/device';
import { FleetSession } from '@app/services/session/fleet-session';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { SideMenu } from '@app/services/side-menu';

/** Many write "topup" for "Top-up". */
const bare = (text: string) => text.toLowerCase().replace(/[^\p{L}\d ]/gu, '');

/** More entries than this are searched rather than read. */
const many = 30;

/** Tablets, and laptops that enlarge their pages. */
const narrowDesktop = matchMedia('(max-width: 1199px)');

/** Goes with a way that begins here, also when people are asked before they leave the page. */
const fromMenu = 'menu';

/** What the user may open. */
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
  protected readonly labelOf = labelOf;

  private readonly allowed = computed(() => Object.keys(menu).filter(name => this.rights.can(name)));
  private readonly names = computed(() => this.allowed().filter(name => !logOutNames.includes(name)));
  protected readonly logOutName = computed(() => logOutNames.find(name => this.allowed().includes(name)));
  protected readonly isLong = computed(() => this.names().length > many);

  private readonly isNarrow = signal(narrowDesktop.matches);
  /** On narrow screens the page needs the room. A long menu stays: nobody knows that many entries by their icons. */
  protected readonly folded = linkedSignal(() => this.isNarrow() && !this.isLong());

  protected readonly wanted = signal('');
  protected readonly areas = computed(() => {
    const words = this.wanted().trim().split(/\s+/).map(bare);
    return underHeadings(
      this.names().filter(name => words.every(word => bare(`${menu[name].area} ${labelOf(name)}`).includes(word))),
    );
  });

  private readonly foldedAreas = signal(this.session.remembered('foldedAreas') ?? []);

  private readonly address = signal(inject(Location).path());

  /** A search that writes itself into the address stays on its page. */
  private readonly page = computed(() => this.address().split('?')[0]);

  protected readonly selected = computed(() => {
    const address = this.page();
    const entries = this.names().map(name => ({ name, route: menu[name].route.replace(/\/All$/, '') }));
    // One entry's page may lie beneath another's.
    const current =
      entries.find(({ route }) => address === route) ?? entries.find(({ route }) => address.startsWith(`${route}/`));
    return current?.name;
  });

  /** The login pages stand alone. */
  protected readonly isShown = computed(() => this.allowed().length > 0 && !this.address().endsWith('/login'));

  private readonly nav = viewChild<ElementRef<HTMLElement>>('nav');

  constructor() {
    const app = inject(ApplicationRef);
    this.router.events.pipe(takeUntilDestroyed()).subscribe(event => {
      const isOver = event instanceof NavigationEnd || event instanceof NavigationSkipped;
      if (isOver && this.router.currentNavigation()?.extras.info === fromMenu) this.leadToPage();
      if (!(event instanceof ActivationEnd || event instanceof NavigationEnd)) return;
      this.address.set(this.router.url);
      // The new page stands there already. It would be painted once without its texts, and jump when they come.
      app.tick();
    });
    narrowDesktop.addEventListener('change', ({ matches }) => this.isNarrow.set(matches));
    onBackButton(passOn => (this.sideMenu.open() ? this.sideMenu.open.set(false) : passOn()), 99);
    // In a long menu the open page's entry may be out of sight, the more so once a search has ended.
    afterRenderEffect(() => {
      if (!this.selected() || this.wanted() || phoneLayout.matches) return;
      this.nav()?.nativeElement.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
    });
    let wasShown = false;
    effect(() => {
      this.page();
      // Logins and reloads bring the menu itself, and nobody has pressed anything beneath it.
      if (wasShown && this.router.navigated) void this.leadOn();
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
    return !!this.wanted() || !this.foldedAreas().includes(area);
  }

  protected fold(area: string) {
    this.foldedAreas.update(folded => (this.isOpen(area) ? [...folded, area] : folded.filter(each => each !== area)));
    this.session.remember('foldedAreas', this.foldedAreas());
  }

  /** A search that leaves one entry, or names one in full, needs no second look. */
  protected openFound() {
    const found = this.areas().flatMap(({ names }) => names);
    const named = found.filter(name => bare(labelOf(name)) === bare(this.wanted().trim()));
    const [entry, ...others] = named.length ? named : found;
    if (entry && !others.length) this.open(entry);
  }

  protected open(name: string) {
    this.session.remove('modalFilterData');
    this.session.write('pageSelector', name);
    this.sideMenu.open.set(false);
    this.wanted.set('');
    if (logOutNames.includes(name)) return void this.askToLogOut();
    if (name === 'Map view') this.session.write('statusChanger', 'All');
    void this.router.navigateByUrl(menu[name].route, { info: fromMenu });
  }

  /** Those who can't see the page hear its name, and go on from there, or from the field that has the cursor. */
  protected leadToPage() {
    setTimeout(() => document.querySelector<HTMLElement>('main:not(:focus-within)')?.focus());
  }

  /** Whoever pressed something that went with its page would begin again with the menu. */
  private async leadOn() {
    // A page that stays for another address changes a moment later.
    await new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn)));
    if ((await this.overlays.hasLostFocus(this.host)) && this.isShown()) this.leadToPage();
  }

  private async askToLogOut() {
    const message = `Are you sure you want to logout from ${this.session.user().companyId} login`;
    if (await this.questions.ask({ header: 'Log out', message })) await this.fleetSession.end();
  }
}
