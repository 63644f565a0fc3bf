import { Component, computed, inject } from '@angular/core';
import { from } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { WatchChanges } from '@app/services/live/watch-changes';
import { GeneralSettings } from './general-settings';
import { parseWatchmode, watchableEvents, WatchedEvents, formatWatchmode } from './watchmode';

interface WatchmodeChange {
  /**
   * The new watch mode in the format of live records. We show it right away, without waiting for the server's response.
   */
  watchmode: number | string;
  /** The same watch mode in the format the server expects. */
  sentValue: number | '1' | '0';
  /** Whether a single-character response may mean success. By default, we treat it as a refusal. */
  acceptsSingleCharacter?: boolean;
}

/** Lets the user choose which events of the selected vehicle raise an alarm. */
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
      <app-switch label="Watch this vehicle" [on]="watchmode().isOn" [change]="switchWatchmode" />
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
    change: (on: boolean) => this.changeEvents({ [event.key]: on }),
  }));

  protected readonly watchmode = computed(() =>
    parseWatchmode(this.watchChanges.watchmode(this.selectedVehicle.liveRecord())),
  );

  protected readonly switchWatchmode = (on: boolean) => {
    const change = this.changeWatchmode({ watchmode: on ? 1 : 0, sentValue: on ? '1' : '0' });
    return this.serverActions.withLoader(from(change));
  };

  private changeEvents(changedEvents: Partial<WatchedEvents>) {
    const digits = formatWatchmode({ ...this.watchmode().watched, ...changedEvents });
    // For individual events, a single-character response may mean success. For the main switch, it's a refusal.
    return this.changeWatchmode({ watchmode: digits, sentValue: Number(digits), acceptsSingleCharacter: true });
  }

  private async changeWatchmode({ watchmode, sentValue, acceptsSingleCharacter }: WatchmodeChange) {
    const vin = this.selectedVehicle.vin();
    if (!vin) return;
    const sendChange = () => this.settings.updateWatchmode(vin, sentValue);
    await this.watchChanges.changeWatchmode(vin, watchmode, sendChange, acceptsSingleCharacter);
  }
}
