import { Component, computed, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { serverResource, listResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { findChoiceText } from '@app/services/server/choices';
import { looksLikeError } from '@app/services/server/response-meaning';
import { everyCompany, Preferences } from '@app/services/server/preferences';
import { get, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';

/** `itemvalue` is the number by which the servers know it. What else they write is their own choice. */
type DeviceInput = Record<string, unknown> & { itemvalue: string | number };

export interface WiredSensor {
  id?: { io: number | string } | null;
  ioname: string;
}

/** The live screens look for these names. */
const sensorNames = ['AirConditioner', 'Door Sensor', 'Seat Belt'];

/** Digits alone, such as an id, would be taken for the number of the input. */
function labelOf({ itemvalue, ...others }: DeviceInput) {
  const label = String(findChoiceText(others) ?? '');
  return /\D/.test(label) ? label : `Input ${itemvalue}`;
}

/** Which sensor is wired to which input of the chosen vehicle's device. Every row is saved by itself. */
@Component({
  selector: 'app-sensor-configuration',
  imports: [ChoiceFieldComponent, ResourceStatusComponent, IonButton, SettingGroupComponent],
  template: `
    <app-resource-status emptyMessage="No device inputs are set up." [of]="inputs">
      <app-resource-status [of]="wired" />
      <app-setting-group heading="Device inputs" note="Which sensor is wired to each input of the tracking device.">
        @for (input of inputs.value(); track input.itemvalue) {
          @let chosen = names()[$index];
          <div class="row">
            <app-choice-field
              placeholder="No sensor"
              [label]="labels()[$index]"
              [choices]="namesFor(chosen)"
              [disabled]="wired.loading()"
              [value]="chosen"
              (valueChange)="choose($event, $index)"
            />
            <ion-button
              size="small"
              fill="outline"
              [disabled]="chosen === undefined"
              (click)="save(chosen, input.itemvalue, $index)"
            >
              Save
            </ion-button>
          </div>
        }
      </app-setting-group>
    </app-resource-status>
  `,
  styles: `
    :host {
      display: block;
      max-width: 560px;
    }
    .row {
      display: flex;
      align-items: end;
      gap: 16px;
      padding: 8px 16px;
      border-top: 1px solid var(--line);
    }
    app-choice-field {
      flex: 1;
    }
  `,
})
export class SensorConfigurationComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);

  protected readonly inputs = serverResource(
    () => this.preferences.list<DeviceInput>('SensorInputs', everyCompany),
    [],
  );
  /** Where words don't tell the inputs apart, their numbers do. */
  protected readonly labels = computed(() => {
    const labels = this.inputs.value().map(labelOf);
    const areDistinct = new Set(labels).size === labels.length;
    return areDistinct ? labels : this.inputs.value().map(({ itemvalue }) => labelOf({ itemvalue }));
  });

  protected readonly wired = listResource<WiredSensor>(() => {
    const vin = this.selectedVehicle.vin();
    return vin && this.inputs.value().length ? get('/sensor/getsensors', { vin }) : undefined;
  });

  private readonly loaded = computed(() =>
    this.inputs
      .value()
      .map(({ itemvalue }) => this.wired.value().findLast(({ id }) => String(id?.io) === String(itemvalue))?.ioname),
  );
  /** The sensor's name in each row. */
  protected readonly names = linkedSignal(this.loaded);
  private readonly saved = linkedSignal(this.loaded);

  constructor() {
    guardUnsavedChanges({
      hasUnsavedChanges: () => this.names().some((name, row) => (name || '') !== (this.saved()[row] || '')),
    });
  }

  /** A name from elsewhere stays on offer where it is in use. */
  protected namesFor(chosen: string | undefined) {
    return chosen && !sensorNames.includes(chosen) ? [...sensorNames, chosen] : sensorNames;
  }

  protected choose(name: string | undefined, row: number) {
    this.names.update(names => names.with(row, name));
  }

  protected async save(ioname: string | undefined, io: string | number, row: number) {
    const vin = this.selectedVehicle.vin();
    const request = post('/sensor/addsensors', {
      vin,
      min: 0,
      max: 1,
      io,
      // An emptied field takes the sensor away.
      ioname: ioname || undefined,
      lastUpdBy: this.session.user().userId,
      unit: '0',
    });
    // The server's message tells which it is, yes or no.
    const isSaved = await this.serverActions.submit(request, {
      accepted: { isSuccess: (answer, text) => !!text && !looksLikeError(answer) },
      showAs: 'toast',
      safeToRepeat: true,
    });
    if (!isSaved || !vin) return;
    this.saved.update(names => names.with(row, ioname));
    this.rewire(vin, String(io), ioname);
  }

  /** The live screens know the sensors from the login. Where two inputs have the same one, the last counts. */
  private rewire(vin: string, io: string, ioname?: string) {
    const wired = this.session.data('staticIOData');
    const others = wired?.[vin]?.filter(each => String(each.io) !== io) ?? [];
    const added = ioname ? [{ io, ioname, min: '0', max: '1', unit: '0' }] : [];
    this.session.write('staticIOData', { ...wired, [vin]: [...others, ...added] });
  }
}
