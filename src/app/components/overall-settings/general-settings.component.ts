import { Component, computed, inject, input } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Questions } from '@app/blocks/questions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { Dialogs } from '@app/services/dialogs';
import { Session } from '@app/services/session/session';
import { SettingsWay, StartPage } from './settings-way';
import { WatchModeComponent } from './watch-mode.component';

/** Start page, map, notifications and, for one vehicle, its watch mode. Its host provides the `SettingsWay`. */
@Component({
  selector: 'app-general-settings',
  imports: [AnswerComponent, SettingGroupComponent, SwitchComponent, WatchModeComponent],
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
        <app-switch label="Commercial web map" [on]="isCommercialMap()" [change]="changeMap" />
      </app-setting-group>
    }
    <app-setting-group heading="Notifications" [note]="way.notes.notification">
      <app-answer [of]="way.asked">
        <app-switch label="Push notifications" [on]="way.notification()" [change]="notify" />
      </app-answer>
    </app-setting-group>
  `,
  styles: `
    :host {
      display: block;
      columns: 320px;
      column-gap: 16px;
      --inset: 16px;
    }
  `,
})
export class GeneralSettingsComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  protected readonly way = inject(SettingsWay);

  /** "All", or anything else for the chosen vehicle. */
  readonly pageType = input.required<string>();

  protected readonly startPage = computed((): StartPage | undefined => {
    const page = this.session.text('inItPage') || 'dashboard';
    return page === 'dashboard' || page === 'gridView' ? page : undefined;
  });

  protected readonly isCommercialMap = computed(() => this.session.text('map') === 'GoogleMap');

  protected readonly startWith = {
    dashboard: () => this.way.useStartPage('dashboard', this.startPage()),
    gridView: () => this.way.useStartPage('gridView', this.startPage()),
  };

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
