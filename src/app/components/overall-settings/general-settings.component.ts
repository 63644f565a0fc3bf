import { Component, computed, inject, input } from '@angular/core';
import { edition } from '@env/editions';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { Questions } from '@app/blocks/questions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { fleetManagementMenu, labelOf, menu, schoolMenu } from '@app/menu';
import { Dialogs } from '@app/services/dialogs';
import { Home } from '@app/services/session/home';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { SettingsWay, StartPage } from './settings-way';
import { WatchModeComponent } from './watch-mode.component';

/** Start page, map, notifications and, for one vehicle, its watch mode. Its host provides the `SettingsWay`. */
@Component({
  selector: 'app-general-settings',
  imports: [ResourceStatusComponent, SettingGroupComponent, SwitchComponent, WatchModeComponent],
  template: `
    @if (pageType() !== 'All') {
      <app-watch-mode />
    }
    @if (hasStartPages && startPages().length) {
      <app-setting-group wide icon="home-outline" heading="Start page" [note]="way.notes.startPage">
        @for (page of startPages(); track page.label) {
          <app-switch checkbox [label]="page.label" [on]="page.isOn" [change]="page.choose" />
        }
      </app-setting-group>
    }
    @if (way.offersMap()) {
      <app-setting-group wide icon="map-outline" heading="Map" [note]="way.notes.map">
        <app-switch label="Commercial web map" [on]="isCommercialMap()" [change]="changeMap" />
      </app-setting-group>
    }
    <app-setting-group wide icon="notifications-outline" heading="Notifications" [note]="way.notes.notification">
      <app-resource-status [of]="way.asked">
        <app-switch label="Push notifications" [on]="way.notification()" [change]="notify" />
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
  protected readonly way = inject(SettingsWay);

  /** "All", or anything else for the chosen vehicle. */
  readonly pageType = input.required<string>();

  /** Some editions begin with the same page for everybody. */
  protected readonly hasStartPages = edition().startsWith === 'chosenPage';
  /** Hauliers and schools have a beginning of their own, before those of every fleet. */
  protected readonly startPages = computed(() => {
    const own = Object.keys({ ...fleetManagementMenu, ...schoolMenu }).find(name => this.rights.can(name));
    const pages: Record<string, StartPage> = {
      ...(own && { [own]: own }),
      Dashboard: 'dashboard',
      'Grid view': 'gridView',
    };
    const chosen = this.session.text('inItPage') || 'dashboard';
    return Object.entries(pages)
      .filter(([name]) => this.rights.can(name))
      .map(([name, page]) => ({
        label: labelOf(name),
        // Whoever may not open the chosen page begins with another one. That of a trip link is none to choose.
        isOn: chosen !== 'livetrack' && menu[name].route === this.home.route(),
        choose: () => this.way.useStartPage(page, chosen),
      }));
  });

  protected readonly isCommercialMap = computed(() => this.session.text('map') === 'GoogleMap');

  protected readonly changeMap = async () => {
    const refusal = this.way.mapRefusal(this.session.data('mapAllowed'));
    if (refusal) return this.dialogs.presentAlert('Warning', refusal, 'refusal');
    const question = { header: 'Are you sure?', message: 'The application get restart', ok: 'Confirm' };
    if (await this.questions.ask(question)) await this.way.useMap(this.isCommercialMap() ? 'OpenLayer' : 'GoogleMap');
  };

  protected readonly notify = async (on: boolean) => {
    const question = { header: 'Warning', message: this.way.disableQuestion, ok: 'Confirm' };
    if (on || (await this.questions.ask(question))) await this.way.notify(on);
  };
}
