import { Component, computed, inject } from '@angular/core';
import { from } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { WatchChanges } from '@app/services/live/watch-changes';
import { GeneralSettings } from './general-settings';
import { parseWatchmode, watchableEvents, WatchedEvents, formatWatchmode } from './watchmode';

/** Settings for the events of the selected vehicle that raise an alarm. */
@Component({
  selector: 'app-watch-mode',
  imports: [SettingGroupComponent, SwitchComponent],
  template: `
    <app-setting-group
      wide
      icon="eye-outline"
      heading="Watch mode"
      note="Raises an alarm when one of these happens to the vehicle."
    >
      <app-switch label="Watch this vehicle" [on]="watchmode().isOn" [change]="watch" />
      @for (event of events; track event.key) {
        <app-switch checkbox [label]="event.label" [on]="watchmode().watched[event.key]" [change]="event.change" />
      }
    </app-setting-group>
  `,
})
export class WatchModeComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly watchChanges = inject(WatchChanges);
  private readonly settings = inject(GeneralSettings);

  protected readonly events = watchableEvents.map(event => ({
    ...event,
    change: (on: boolean) => this.watchEvent({ [event.key]: on }),
  }));

  protected readonly watchmode = computed(() =>
    parseWatchmode(this.watchChanges.watchmode(this.selectedVehicle.liveRecord())),
  );

  protected readonly watch = (on: boolean) =>
    this.serverActions.withLoader(from(this.changeWatchmode(on ? 1 : 0, on ? '1' : '0')));

  private watchEvent(change: Partial<WatchedEvents>) {
    const digits = formatWatchmode({ ...this.watchmode().watched, ...change });
    // A response of a single character may be a success here. For the whole watch mode, it is a refusal.
    const mayResponseBeShort = true;
    return this.changeWatchmode(digits, Number(digits), mayResponseBeShort);
  }

  /** `watchmode` is shown at once; `sentValue` is the same watch mode as the server expects it. */
  private async changeWatchmode(watchmode: number | string, sentValue: number | '1' | '0', mayResponseBeShort = false) {
    const vin = this.selectedVehicle.vin();
    if (!vin) return;
    const sendChange = () => this.settings.updateWatchmode(vin, sentValue);
    await this.watchChanges.change(vin, watchmode, sendChange, mayResponseBeShort);
  }
}
