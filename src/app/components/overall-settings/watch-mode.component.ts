import { Component, computed, inject } from '@angular/core';
import { from } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { WatchChanges } from '@app/services/live/watch-changes';
import { SettingsWay } from './settings-way';
import { readWatchmode, watchKinds, Watched, writeWatchmode } from './watchmode';

/** Which events of the chosen vehicle raise an alarm. */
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
      <app-switch label="Watch this vehicle" [on]="state().isOn" [change]="watch" />
      @for (kind of kinds; track kind.key) {
        <app-switch checkbox [label]="kind.label" [on]="state().watched[kind.key]" [change]="kind.change" />
      }
    </app-setting-group>
  `,
})
export class WatchModeComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly watchChanges = inject(WatchChanges);
  private readonly way = inject(SettingsWay);

  protected readonly kinds = watchKinds.map(kind => ({
    ...kind,
    change: (on: boolean) => this.watchKind({ [kind.key]: on }),
  }));

  protected readonly state = computed(() =>
    readWatchmode(this.watchChanges.watchmode(this.selectedVehicle.liveRecord())),
  );

  protected readonly watch = (on: boolean) =>
    this.serverActions.withLoader(from(this.change(on ? 1 : 0, on ? '1' : '0')));

  private watchKind(ticked: Partial<Watched>) {
    const digits = writeWatchmode({ ...this.state().watched, ...ticked });
    return this.change(digits, Number(digits), true);
  }

  private async change(watchmode: number | string, sent: number | '1' | '0', mayBeShort = false) {
    const vin = this.selectedVehicle.vin();
    if (!vin) return;
    const request = () => this.way.updateWatchmode(vin, sent);
    await this.watchChanges.change(vin, watchmode, request, mayBeShort);
  }
}
