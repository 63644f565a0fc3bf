import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { applyEach, form, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { of } from 'rxjs';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { findChangedEntries } from '@app/blocks/form/changed-entries';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Questions } from '@app/blocks/questions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, choicesByKeyResource, mapResource } from '@app/services/server-resource';
import { getCurrentPosition, positionNotFoundText } from '@app/services/phone/position';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { buildChangeWarning } from '@app/components/change-warning';
import { LocationPicker } from '@app/components/lat-long-map-picker/location-picker';
import { parseSensorSetup, parseSensors } from '@app/components/vehicle-card/temperature-setup';
import {
  createDefaultSensors,
  findSensorWithoutDevice,
  getPosition,
  getSensorsToSave,
  missingPosition,
  TemperatureSensor,
  toTemperatureSensors,
} from './temperature-sensor';

/** Sent instead of a VIN to change the sensors of all the company's vehicles. */
const allVehicles = 'All';

const savedResponse = 'c';
const notSavedResponse = 'f';

const allVehiclesWarning =
  "These settings replace each vehicle's own sensor devices, zones, limits and places. You will then have to choose the devices again for each vehicle.";

/** Form for the temperature sensors of one vehicle, or of all vehicles at once. */
@Component({
  selector: 'app-temperature-settings',
  imports: [
    ChoiceFieldComponent,
    ResourceStatusComponent,
    formParts,
    IonButton,
    SettingGroupComponent,
    SwitchComponent,
  ],
  templateUrl: './temperature-settings.component.html',
  styleUrl: './temperature-settings.component.css',
})
export class TemperatureSettingsComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);
  private readonly locationPicker = inject(LocationPicker);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** "All" for the whole company. Any other value means the selected vehicle. */
  readonly scope = input.required<string>();

  protected readonly isForAllVehicles = computed(() => this.scope() === 'All');
  private readonly vin = computed(() => (this.isForAllVehicles() ? undefined : this.selectedVehicle.vin()));

  /** The vehicle's stored sensor set-up. There is none for the whole company, so that form starts with the defaults. */
  protected readonly setup = serverResource(() => {
    const vin = this.vin();
    if (this.isForAllVehicles()) return of('');
    return vin ? this.server.loadParsed(get('/device/vehicletemp', { vin }), parseSensorSetup) : undefined;
  }, '');

  private readonly deviceSerials = choicesByKeyResource(() => {
    const vin = this.vin();
    return vin ? get('/simcard/temperature/serials', { vin }) : undefined;
  }, 'imei');

  /** IDs of the sensors whose device the user has removed since the set-up was loaded. */
  private readonly sensorsWithRemovedDevice = linkedSignal({
    source: this.setup.value,
    computation: (): string[] => [],
  });

  /**
   * The sensors as stored on the server, or the defaults for those that aren't stored. Already leaves out devices that
   * the user has removed since the set-up was loaded.
   */
  private readonly storedSensors = computed(() =>
    getInitialSensors(this.vin(), this.setup.value()).map(sensor =>
      this.sensorsWithRemovedDevice().includes(sensor.sensor) ? { ...sensor, ...withoutDevice } : sensor,
    ),
  );

  /**
   * The sensors in the form. Switching to another vehicle replaces them with that vehicle's stored sensors, but
   * reloading the same vehicle's set-up keeps the user's edits. If a sensor's device was removed, we keep all of the
   * sensor's values, because they're meant for its next device.
   */
  protected readonly sensors = linkedSignal<StoredState, TemperatureSensor[]>({
    source: () => ({
      vin: this.vin(),
      storedSensors: this.storedSensors(),
      sensorsWithRemovedDevice: this.sensorsWithRemovedDevice(),
    }),
    computation: ({ vin, storedSensors }, previous) => {
      const isSameVehicle = previous && previous.source.vin === vin;
      if (!isSameVehicle) return storedSensors;

      const { value: formSensors, source: previousState } = previous;
      return storedSensors.map((storedSensor, i) => {
        const wasDeviceRemoved = previousState.sensorsWithRemovedDevice.includes(storedSensor.sensor);
        const isWaitingForNextDevice = wasDeviceRemoved && !storedSensor.imei;
        if (isWaitingForNextDevice) return formSensors[i];

        const previousStoredSensor = previousState.storedSensors[i];
        return updateUneditedValues(formSensors[i], { previousStoredSensor, storedSensor });
      });
    },
  });

  protected readonly sensorForm = form(this.sensors, sensors =>
    applyEach(sensors, sensor => {
      validate(sensor.name, ({ value }) => {
        const containsSeparator = /[,|]/.test(value());
        return containsSeparator ? { kind: 'separator', message: 'Please leave out "," and "|"' } : undefined;
      });
      for (const limit of [sensor.min, sensor.max]) {
        validate(limit, ({ value, valueOf }) => {
          const isSensorEnabled = valueOf(sensor.editEnable);
          const mayBeEmpty = !isSensorEnabled;
          if (!value() && mayBeEmpty) return undefined;
          const isNumber = /^-?\d+(\.\d+)?$/.test(value());
          return isNumber ? undefined : { kind: 'number', message: 'Please enter a number' };
        });
      }
    }),
  );

  /** The serial numbers to choose from, including those that the sensors in the form already use. */
  protected readonly devices = mapResource(this.deviceSerials, serials => {
    const usedSerials = this.sensors().map(({ imei }) => imei);
    return [...new Set([...serials, ...usedSerials])].filter(serial => serial);
  });

  protected readonly switchHandlers = createDefaultSensors().map(({ sensor }) => (editEnable: boolean) => {
    this.enterValues(sensor, { editEnable });
  });

  protected readonly getPosition = getPosition;

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: () => this.sensorForm().dirty() && this.hasChanges() });
  }

  /**
   * Whether the sensor is in the vehicle's stored set-up and the user hasn't removed its device since. A stored sensor
   * doesn't always have a device, for example after a company-wide change.
   */
  protected isStored({ sensor: sensorId }: TemperatureSensor) {
    const isInSetup = parseSensors(this.setup.value()).some(({ sensor }) => sensor === sensorId);
    return isInSetup && !this.sensorsWithRemovedDevice().includes(sensorId);
  }

  protected toggleDeviceField({ sensor, imeiVisible }: TemperatureSensor) {
    this.updateSensor(sensor, { imeiVisible: !imeiVisible });
  }

  protected async showNextSensor() {
    const hiddenSensor = this.sensors().find(({ visible }) => !visible);
    if (hiddenSensor) this.updateSensor(hiddenSensor.sensor, { visible: true });
    else await this.dialogs.presentToast('Exceeded maximum number of temperature');
  }

  protected async useCurrentPosition({ sensor, latLng }: TemperatureSensor) {
    const vin = this.vin();
    const position = await getCurrentPosition().catch(() => undefined);
    // The user may have chosen another place or vehicle in the meantime.
    const isUnchanged = this.sensors().some(current => current.sensor === sensor && current.latLng === latLng);
    if (!isUnchanged || this.vin() !== vin) return;
    if (position) this.enterValues(sensor, { latLng: `${position.lat},${position.lng}` });
    else await this.dialogs.presentToast(positionNotFoundText, 'error');
  }

  protected async choosePositionOnMap(sensor: TemperatureSensor) {
    const choice = await this.locationPicker.pickLocation(getPosition(sensor));
    if (choice) this.enterValues(sensor.sensor, { latLng: choice.location });
  }

  protected async saveSensors() {
    const [firstError] = this.sensorForm().errorSummary();
    if (firstError) return firstError.fieldTree().focusBoundControl();
    // The request also contains values that the user hasn't edited. Refresh those first, or we might overwrite another
    // user's changes with stale data.
    if (!(await this.serverActions.ensureFresh(this.setup))) return;

    const sensors = this.sensors();
    const isAnyEnabled = sensors.some(({ editEnable }) => editEnable);
    if (!isAnyEnabled) {
      return this.dialogs.presentToast("Sorry your request cann't access. Please make sure any check box are enabled");
    }

    const isForAllVehicles = this.isForAllVehicles();
    const vehicle = this.selectedVehicle.record();
    if (!(await this.confirmSaving(vehicle?.plateNo))) return;

    const sensorWithoutDevice = findSensorWithoutDevice(sensors, { isForAllVehicles });
    if (sensorWithoutDevice) {
      return this.dialogs.presentAlert('Alert', `Add device id in ${sensorWithoutDevice.name}`);
    }
    await this.sendSensors(
      isForAllVehicles ? allVehicles : vehicle?.vin,
      getSensorsToSave(sensors, { isForAllVehicles }),
    );
  }

  private confirmSaving(plateNo?: string) {
    const warning = buildChangeWarning(this.scope(), plateNo);
    const message = this.isForAllVehicles() ? `${warning.message} ${allVehiclesWarning}` : warning.message;
    return this.questions.ask({ ...warning, message });
  }

  private async sendSensors(vin: string | undefined, sensors: TemperatureSensor[]) {
    const request = post('/simcard/updatetemp', { ...this.session.user(), vin, tempVal: sensors });
    const isSaved = await this.serverActions.submit(request, {
      successResponse: { [savedResponse]: 'Changes saved' },
      refusalMessages: { [notSavedResponse]: 'Changes not saved' },
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (!isSaved) return;

    // The saved sensors have a device again, so take them off this list. We can't leave that to the reload below, which
    // only resets the list if the set-up differs from the one we loaded before.
    const savedIds = sensors.map(({ sensor }) => sensor);
    this.sensorsWithRemovedDevice.update(sensorIds => sensorIds.filter(sensorId => !savedIds.includes(sensorId)));
    this.sensorForm().reset();
    this.setup.reload();
  }

  /** Removes a sensor's device from the vehicle, once the user has confirmed it. */
  protected async remove({ sensor: sensorId, name, io: inputNumber }: TemperatureSensor) {
    const { vin, plateNo } = this.selectedVehicle.record()!;
    const message = `Are you sure you want to remove this ${name} device from ${plateNo}`;
    if (!(await this.questions.ask({ header: 'Warning', message, okLabel: 'Confirm', isDestructive: true }))) return;

    const isRemoved = await this.serverActions.submit(post('/simcard/remove/io', { vin, io: inputNumber }), {
      successResponse: { Success: 'Device removed successfully' },
      refusalMessages: { 'No Data': 'Device not available' },
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (isRemoved) this.clearDevice(sensorId);
    else this.setup.reload();
  }

  private clearDevice(sensorId: string) {
    this.sensorsWithRemovedDevice.update(sensorIds => [...sensorIds, sensorId]);
    this.updateSensor(sensorId, withoutDevice);
    // If the form matches the stored sensors again, there's nothing left to save.
    if (!this.hasChanges()) this.sensorForm().reset();
  }

  /** Whether the form differs from the stored sensors. Just opening the "Sensor device" field doesn't count. */
  private hasChanges() {
    const enteredSensors = this.sensors().map(sensor => ({ ...sensor, imeiVisible: false }));
    return JSON.stringify(enteredSensors) !== JSON.stringify(this.storedSensors());
  }

  /** Updates a sensor and marks the form as dirty, as if the user had typed the values. */
  private enterValues(sensorId: string, values: Partial<TemperatureSensor>) {
    this.updateSensor(sensorId, values);
    this.sensorForm().markAsDirty();
  }

  private updateSensor(sensorId: string, changes: Partial<TemperatureSensor>) {
    this.sensors.update(sensors =>
      sensors.map(sensor => (sensor.sensor === sensorId ? { ...sensor, ...changes } : sensor)),
    );
  }
}

/** The stored data that the form's sensors are derived from. */
interface StoredState {
  vin?: string;
  storedSensors: TemperatureSensor[];
  sensorsWithRemovedDevice: string[];
}

const withoutDevice = { editEnable: false, imei: '' };

interface StoredSensorChange {
  previousStoredSensor: TemperatureSensor;
  storedSensor: TemperatureSensor;
}

/** Returns the form's sensor with the newly loaded values, but keeps any that the user has edited. */
function updateUneditedValues(
  formSensor: TemperatureSensor,
  { previousStoredSensor, storedSensor }: StoredSensorChange,
): TemperatureSensor {
  const editedValues = findChangedEntries(formSensor, previousStoredSensor);
  // Spreading `formSensor` may look redundant, but it preserves the state of the form's fields, such as whether they
  // were edited.
  return { ...formSensor, ...storedSensor, ...editedValues };
}

/** Returns the form's initial values: the vehicle's own set-up, or the defaults for the whole company. */
const getInitialSensors = (vin: string | undefined, setup: string) =>
  vin ? toTemperatureSensors(setup) : createDefaultSensors(missingPosition);
