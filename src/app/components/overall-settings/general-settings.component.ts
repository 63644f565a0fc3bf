import { Component, computed, inject, input } from '@angular/core';
import { Questions } from '@app/blocks/questions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { CommonService } from '@app/services/common.service';
import { Session } from '@app/services/session/session';
import { SettingsWay, StartPage } from './settings-way';
import { WatchModeComponent } from './watch-mode.component';

/** Start page, map, notifications and, for one vehicle, its watch mode. Its host provides the `SettingsWay`. */
@Component({
  selector: 'app-general-settings',
  imports: [SettingGroupComponent, SwitchComponent, WatchModeComponent],
  template: `
    @if (pageType() !== 'All') {
      <app-watch-mode />
    }
    <app-setting-group heading="Start page" [note]="way.notes.startPage">
      <app-switch tick label="Dashboard" [on]="startPage() === 'dashboard'" [change]="startWith.dashboard" />
      <app-switch tick label="Grid view" [on]="startPage() === 'gridView'" [change]="startWith.gridView" />
    </app-setting-group>
    @if (way.offersMap()) {
      <app-setting-group heading="Map" [note]="way.notes.map">
        <app-switch label="Commercial web map" [on]="googleMap()" [change]="changeMap" />
      </app-setting-group>
    }
    <app-setting-group heading="Notifications" [note]="way.notes.notification">
      <app-switch label="Push notifications" [on]="way.notification()" [change]="notificationSetting" />
    </app-setting-group>
  `,
  styles: `
    :host {
      display: block;
      columns: 320px;
      column-gap: 16px;
    }
  `,
})
export class GeneralSettingsComponent {
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  protected readonly way = inject(SettingsWay);

  /** "All", or anything else for the chosen vehicle. */
  readonly pageType = input.required<string>();

  protected readonly startPage = computed((): StartPage | undefined => {
    this.session.writes();
    const page = this.session.text('inItPage') || 'dashboard';
    return page === 'dashboard' || page === 'gridView' ? page : undefined;
  });

  protected readonly googleMap = computed(() => (this.session.writes(), this.session.text('map') === 'GoogleMap'));

  protected readonly startWith = {
    dashboard: () => this.way.useStartPage('dashboard', this.startPage()),
    gridView: () => this.way.useStartPage('gridView', this.startPage()),
  };

  protected readonly changeMap = async () => {
    const refusal = this.way.mapRefusal(this.session.data('mapAllowed'));
    if (refusal) return this.common.presentAlert('Warning', refusal);
    const question = { header: 'Are you sure?', message: 'The application get restart', ok: 'Confirm' };
    if (await this.questions.ask(question)) await this.way.useMap(this.googleMap() ? 'OpenLayer' : 'GoogleMap');
  };

  protected readonly notificationSetting = async (on: boolean) => {
    const question = { header: 'Warning', message: this.way.disableQuestion, ok: 'Confirm' };
    if (on || (await this.questions.ask(question))) await this.way.notify(on);
  };
}
