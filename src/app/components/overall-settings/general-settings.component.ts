import { Component, computed, inject, input } from '@angular/core';
import { edition } from '@env/editions';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { Questions } from '@app/blocks/questions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { fleetManagementMenu, getMenuLabel, menu, schoolMenu } from '@app/menu';
import { Dialogs } from '@app/services/dialogs';
import { Home } from '@app/services/session/home';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { GeneralSettings, StartPage } from './general-settings';
import { WatchModeComponent } from './watch-mode.component';

/**
 * Settings for the start page, the map and notifications, plus the watch mode if they were opened for a single vehicle.
 * The parent component provides the `GeneralSettings` service that saves them.
 */
@Component({
  selector: 'app-general-settings',
  imports: [ResourceStatusComponent, SettingGroupComponent, SwitchComponent, WatchModeComponent],
  template: `
    @if (pageType() !== 'All') {
      <app-watch-mode />
    }
    @if (hasStartPages && startPageOptions().length) {
      <app-setting-group wide icon="home-outline" heading="Start page" [note]="notes.startPage">
        @for (page of startPageOptions(); track page.label) {
          <app-switch checkbox [label]="page.label" [on]="page.isSelected" [change]="page.select" />
        }
      </app-setting-group>
    }
    @if (offersMap()) {
      <app-setting-group wide icon="map-outline" heading="Map" [note]="notes.map">
        <app-switch label="Commercial web map" [on]="isCommercialMap()" [change]="changeMap" />
      </app-setting-group>
    }
    <app-setting-group wide icon="notifications-outline" heading="Notifications" [note]="notes.notification">
      <app-resource-status [resource]="notificationResources">
        <app-switch label="Push notifications" [on]="notificationsEnabled()" [change]="setNotifications" />
      </app-resource-status>
    </app-setting-group>
  `,
  styles: `
    :host {
      display: block;
      max-width: var(--width-reading);
      --inset: 16px;
    }
  `,
})
export class GeneralSettingsComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly home = inject(Home);
  private readonly questions = inject(Questions);
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);
  private readonly settings = inject(GeneralSettings);

  /** "All" for the whole fleet. Any other value means the selected vehicle, and adds its watch mode settings. */
  readonly pageType = input.required<string>();

  protected readonly notes = this.settings.notes;
  protected readonly offersMap = this.settings.offersMap;
  protected readonly notificationsEnabled = this.settings.notificationsEnabled;
  protected readonly notificationResources = this.settings.notificationResources;

  /** Whether users can choose their start page. It's fixed in some editions. */
  protected readonly hasStartPages = edition().startPage === 'chosenPage';
  protected readonly startPageOptions = computed(() => {
    const storedPage = this.session.getText('inItPage') || 'dashboard';
    // Sessions opened from a trip link start on the live tracking page, which isn't one of the options.
    const startsWithLiveTrack = storedPage === 'livetrack';
    // This may differ from the stored page, because users without access to that page start on another one.
    const actualStartRoute = startsWithLiveTrack ? undefined : this.home.route();
    return this.findPermittedStartPages().map(({ menuName, page }) => ({
      label: getMenuLabel(menuName),
      isSelected: menu[menuName].route === actualStartRoute,
      select: () => this.settings.setStartPage(page, storedPage),
    }));
  });

  protected readonly isCommercialMap = computed(() => this.session.getText('map') === 'GoogleMap');

  protected readonly changeMap = async () => {
    const error = this.settings.findMapError(this.session.getData('mapAllowed'));
    if (error) return this.dialogs.presentAlert('Warning', error, 'error');
    const question = { header: 'Are you sure?', message: 'The application get restart', okLabel: 'Confirm' };
    if (!(await this.questions.ask(question))) return;
    await this.settings.setMap(this.isCommercialMap() ? 'OpenLayer' : 'GoogleMap');
  };

  protected readonly setNotifications = async (on: boolean) => {
    const question = { header: 'Warning', message: this.settings.disableQuestion, okLabel: 'Confirm' };
    if (on || (await this.questions.ask(question))) await this.settings.setNotifications(on);
  };

  private findPermittedStartPages() {
    const pagesOfAllCompanies: { menuName: string; page: StartPage }[] = [
      { menuName: 'Dashboard', page: 'dashboard' },
      { menuName: 'Grid view', page: 'gridView' },
    ];
    // Hauliers and schools can also choose a page from their own menu: the first one that they have access to.
    const haulierAndSchoolMenu = Object.keys({ ...fleetManagementMenu, ...schoolMenu });
    const firstOwnPage = haulierAndSchoolMenu.find(menuName => this.rights.can(menuName));
    const ownPages = firstOwnPage ? [{ menuName: firstOwnPage, page: firstOwnPage }] : [];
    return [...ownPages, ...pagesOfAllCompanies].filter(({ menuName }) => this.rights.can(menuName));
  }
}
