import { ChangeDetectorRef, Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivationEnd, NavigationEnd, Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Questions } from '@app/blocks/questions';
import { logOutNames, menu } from '@app/menu';
import { onBackButton } from '@app/services/phone/back-button';
import { FleetSession } from '@app/services/session/fleet-session';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { SideMenu } from '@app/services/side-menu';

/** What the user may open. */
@Component({
  selector: 'app-side-menu',
  imports: [IonIcon],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.css',
})
export class SideMenuComponent {
  private readonly fleetSession = inject(FleetSession);
  private readonly questions = inject(Questions);
  private readonly rights = inject(Rights);
  private readonly router = inject(Router);
  protected readonly session = inject(Session);
  protected readonly sideMenu = inject(SideMenu);

  protected readonly menu = menu;
  protected readonly names = computed(() => Object.keys(menu).filter(name => this.rights.may(name)));

  private readonly address = signal('/login');

  protected readonly selected = computed(() => {
    const address = this.address();
    const entries = this.names()
      .map(name => ({ name, route: menu[name].route.replace(/\/All$/, '') }))
      .filter(({ route }) => route);
    // One entry's page may lie beneath another's.
    const current =
      entries.find(({ route }) => address === route) ?? entries.find(({ route }) => address.startsWith(`${route}/`));
    return current?.name;
  });

  /** The login pages stand alone. */
  protected readonly isShown = computed(() => this.names().length > 0 && !this.address().endsWith('/login'));

  constructor() {
    const view = inject(ChangeDetectorRef);
    this.router.events.pipe(takeUntilDestroyed()).subscribe(event => {
      if (!(event instanceof ActivationEnd || event instanceof NavigationEnd)) return;
      this.address.set(this.router.url);
      // The new page stands there already. It would jump aside if the menu came later.
      view.detectChanges();
    });
    onBackButton(passOn => (this.sideMenu.open() ? this.sideMenu.open.set(false) : passOn()), 99);
  }

  protected open(name: string) {
    this.session.remove('modalFilterData');
    this.session.write('pageSelector', name);
    this.sideMenu.open.set(false);
    if (logOutNames.includes(name)) return void this.askToLogOut();
    if (name === 'Map view') this.session.write('statusChanger', 'All');
    void this.router.navigateByUrl(menu[name].route);
  }

  private async askToLogOut() {
    const message = `Are you sure you want to logout from ${this.session.text('corpId')} login`;
    if (await this.questions.ask({ header: 'Log out', message })) await this.fleetSession.end();
  }
}
