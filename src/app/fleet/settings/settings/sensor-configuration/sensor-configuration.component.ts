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

/**
 * An input on a tracking device. `itemvalue` is the input's number. Its label is in another field, whose name varies
 * between servers.
 */
type DeviceInput = Record<string, unknown> & { itemvalue: string | number };

export interface WiredSensor {
  id?: { io: number | string } | null;
  ioname: string;
}

/** Live tracking looks for sensors with exactly these names. */
const standardSensorNames = ['AirConditioner', 'Door Sensor', 'Seat Belt'];

/**
 * Returns an input's label, or a default such as "Input 3" if there is none. We ignore labels that consist only of
 * digits, such as IDs, because they'd look like the input's number.
 */
function getInputLabel({ itemvalue: inputNumber, ...otherFields }: DeviceInput) {
  const label = String(findChoiceText(otherFields) ?? '');
  const isUsable = /\D/.test(label);
  return isUsable ? label : getNumberLabel(inputNumber);
}

/** An empty name and `undefined` both mean that the input has no sensor. */
const isSameSensor = (firstName?: string, secondName?: string) => (firstName || '') === (secondName || '');

const getNumberLabel = (inputNumber: string | number) => `Input ${inputNumber}`;

/**
 * Lets users choose which sensor is wired to each input of the selected vehicle's device. Each row has its own "Save"
 * button.
 */
@Component({
  selector: 'app-sensor-configuration',
  imports: [ChoiceFieldComponent, ResourceStatusComponent, IonButton, SettingGroupComponent],
  template: `
    <app-resource-status emptyMessage="No device inputs are set up." [resource]="inputs">
      <app-resource-status [resource]="wiredSensors" />
      <app-setting-group heading="Device inputs" note="Which sensor is wired to each input of the tracking device.">
        @for (input of inputs.value(); track input.itemvalue) {
          @let selectedName = selectedNames()[$index];
          <div class="row">
            <app-choice-field
              placeholder="No sensor"
              [label]="labels()[$index]"
              [choices]="getSensorChoices(selectedName)"
              [disabled]="wiredSensors.loading()"
              [value]="selectedName"
              (valueChange)="selectSensor($event, $index)"
            />
            <ion-button
              size="small"
              fill="outline"
              [disabled]="selectedName === undefined"
              (click)="saveSensor(selectedName, input.itemvalue, $index)"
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
    () => this.preferences.loadList<DeviceInput>('SensorInputs', everyCompany),
    [],
  );
  /** Labels for the inputs. If any two are the same, we label all inputs by number instead. */
  protected readonly labels = computed(() => {
    const labels = this.inputs.value().map(getInputLabel);
    const areDistinct = new Set(labels).size === labels.length;
    return areDistinct ? labels : this.inputs.value().map(({ itemvalue }) => getNumberLabel(itemvalue));
  });

  protected readonly wiredSensors = listResource<WiredSensor>(() => {
    const vin = this.selectedVehicle.vin();
    return vin && this.inputs.value().length ? get('/sensor/getsensors', { vin }) : undefined;
  });

  /**
   * The stored sensor name for each input. An entry is `undefined` if the input has no sensor, or if the sensors
   * haven't loaded.
   */
  private readonly loadedNames = computed(() =>
    this.inputs.value().map(({ itemvalue: inputNumber }) => {
      const sensor = this.wiredSensors.value().findLast(({ id }) => String(id?.io) === String(inputNumber));
      return sensor?.ioname;
    }),
  );
  protected readonly selectedNames = linkedSignal(this.loadedNames);
  private readonly savedNames = linkedSignal(this.loadedNames);

  constructor() {
    guardUnsavedChanges({
      hasUnsavedChanges: () => this.selectedNames().some((name, row) => !isSameSensor(name, this.savedNames()[row])),
    });
  }

  /** Returns the standard sensor names, plus the selected one if it isn't among them. */
  protected getSensorChoices(selectedName: string | undefined) {
    const isListed = !selectedName || standardSensorNames.includes(selectedName);
    return isListed ? standardSensorNames : [...standardSensorNames, selectedName];
  }

  protected selectSensor(sensorName: string | undefined, row: number) {
    this.selectedNames.update(names => names.with(row, sensorName));
  }

  protected async saveSensor(sensorName: string | undefined, inputNumber: string | number, row: number) {
    // The settings page only shows this form while a vehicle is selected.
    const vin = this.selectedVehicle.vin()!;
    const request = post('/sensor/addsensors', {
      vin,
      min: 0,
      max: 1,
      io: inputNumber,
      // Without a name, the server removes the sensor.
      ioname: sensorName || undefined,
      lastUpdBy: this.session.user().userId,
      unit: '0',
    });
    const isSaved = await this.serverActions.submit(request, {
      // The server has no fixed success text. Any text that doesn't look like an error counts as success.
      successResponse: { isSuccess: (response, text) => !!text && !looksLikeError(response) },
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (!isSaved) return;

    this.savedNames.update(names => names.with(row, sensorName));
    this.updateStoredSensors(vin, String(inputNumber), sensorName);
  }

  /**
   * Updates the sensors stored in the session, which is where live tracking reads them. Otherwise, it would use the old
   * ones until we next load the company's settings, e.g. at login. The changed input goes last, because the last one
   * wins if two inputs have the same sensor.
   */
  private updateStoredSensors(vin: string, inputNumber: string, sensorName?: string) {
    const sensorsByVin = this.session.getData('staticIOData');
    const sensors = sensorsByVin?.[vin]?.filter(({ io }) => String(io) !== inputNumber) ?? [];
    if (sensorName) sensors.push({ io: inputNumber, ioname: sensorName, min: '0', max: '1', unit: '0' });
    this.session.write('staticIOData', { ...sensorsByVin, [vin]: sensors });
  }
}
