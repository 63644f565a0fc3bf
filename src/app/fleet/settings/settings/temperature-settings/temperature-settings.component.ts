import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { applyEach, form, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { of } from 'rxjs';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { changedEntries } from '@app/blocks/form/changed-entries';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Questions } from '@app/blocks/questions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, choicesByKeyResource, mapResource } from '@app/services/server-resource';
import { currentPosition, positionNotFoundText } from '@app/services/phone/position';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { buildChangeWarning } from '@app/components/change-warning';
import { LocationPicker } from '@app/components/lat-long-map-picker/location-picker';
import { parseSensorSetup, parseSensors } from '@app/components/vehicle-card/temperature-setup';
import { newSensors, placeOf, readSensors, sensorsToSave, TemperatureSensor } from './temperature-sensor';

const companyWarning =
  "These settings replace each vehicle's own sensor devices, zones, limits and places. You will then have to choose the devices again for each vehicle.";

/** Form for the temperature sensors of one vehicle, or for the same sensors in all vehicles. */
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
  private readonly picker = inject(LocationPicker);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** "All" for the whole company. Any other value means the selected vehicle. */
  readonly scope = input.required<string>();

  protected readonly isCompany = computed(() => this.scope() === 'All');
  private readonly vin = computed(() => (this.isCompany() ? undefined : this.selectedVehicle.vin()));

  /** The stored set-up of the vehicle. The company has none, so its form starts with the defaults. */
  protected readonly setup = serverResource(() => {
    const vin = this.vin();
    if (this.isCompany()) return of('');
    return vin ? this.server.loadParsed(get('/device/vehicletemp', { vin }), parseSensorSetup) : undefined;
  }, '');

  protected readonly serials = choicesByKeyResource(() => {
    const vin = this.vin();
    return vin ? get('/simcard/temperature/serials', { vin }) : undefined;
  }, 'imei');

  /** Names of the sensors whose device was removed since the set-up was loaded. */
  private readonly removed = linkedSignal({ source: this.setup.value, computation: (): string[] => [] });

  /** The sensors as the server has them. */
  private readonly stored = computed(() =>
    getInitialSensors(this.vin(), this.setup.value()).map(sensor =>
      this.removed().includes(sensor.sensor) ? { ...sensor, ...withoutDevice } : sensor,
    ),
  );

  /**
   * The sensors in the form. Another vehicle starts with its own. When the set-up is reloaded, entered values stay, and
   * so do all values of a sensor whose device was removed: they are meant for its next device.
   */
  protected readonly sensors = linkedSignal<
    { vin?: string; stored: TemperatureSensor[]; removed: string[] },
    TemperatureSensor[]
  >({
    source: () => ({ vin: this.vin(), stored: this.stored(), removed: this.removed() }),
    computation: ({ vin, stored }, before) => {
      if (!before || before.source.vin !== vin) return stored;
      return stored.map((sensor, i) => {
        const former = before.value[i];
        if (before.source.removed.includes(sensor.sensor) && !sensor.imei) return former;
        // A copy of the former object keeps the state of its fields, such as whether they were edited.
        return { ...former, ...sensor, ...changedEntries(former, before.source.stored[i]) };
      });
    },
  });

  protected readonly fields = form(this.sensors, sensors =>
    applyEach(sensors, sensor => {
      validate(sensor.name, ({ value }) =>
        /[,|]/.test(value()) ? { kind: 'zone', message: 'Please leave out "," and "|"' } : undefined,
      );
      for (const limit of [sensor.min, sensor.max]) {
        // A disabled sensor may have no limits.
        validate(limit, ({ value, valueOf }) =>
          /^-?\d+(\.\d+)?$/.test(value()) || !(value() || valueOf(sensor.editEnable))
            ? undefined
            : { kind: 'number', message: 'Please enter a number' },
        );
      }
    }),
  );

  /** The sensor devices to choose from, including those that the sensors already use. */
  protected readonly devices = mapResource(this.serials, serials => [
    ...new Set([...serials, ...this.sensors().map(({ imei }) => imei)].filter(Boolean)),
  ]);

  protected readonly enabling = newSensors('').map(({ sensor }) => (editEnable: boolean) => {
    this.enter(sensor, { editEnable });
  });

  protected readonly placeOf = placeOf;

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: () => this.fields().dirty() && this.hasChanges() });
  }

  /** Whether the server has the sensor. A set-up of the whole company leaves it without a device. */
  protected isStored({ sensor }: TemperatureSensor) {
    return (
      !this.removed().includes(sensor) && parseSensors(this.setup.value()).some(stored => stored.sensor === sensor)
    );
  }

  protected toggleChoice({ sensor, imeiVisible }: TemperatureSensor) {
    this.change(sensor, { imeiVisible: !imeiVisible });
  }

  protected async add() {
    const hidden = this.sensors().find(({ visible }) => !visible);
    if (hidden) this.change(hidden.sensor, { visible: true });
    else await this.dialogs.presentToast('Exceeded maximum number of temperature');
  }

  protected async placeHere({ sensor }: TemperatureSensor) {
    const position = await currentPosition().catch(() => undefined);
    if (position) this.enter(sensor, { latLng: `${position.lat},${position.lng}` });
    else await this.dialogs.presentToast(positionNotFoundText, 'refusal');
  }

  protected async placeOnMap(sensor: TemperatureSensor) {
    const picked = await this.picker.pick(placeOf(sensor));
    if (picked) this.enter(sensor.sensor, { latLng: picked.location });
  }

  protected async save() {
    const [problem] = this.fields().errorSummary();
    if (problem) return problem.fieldTree().focusBoundControl();
    // The request contains all sensors. Refresh those that the user hasn't changed, because another user may have.
    if (!(await this.serverActions.ensureFresh(this.setup))) return;
    const sensors = this.sensors();
    if (!sensors.some(({ editEnable }) => editEnable)) {
      return this.dialogs.presentToast("Sorry your request cann't access. Please make sure any check box are enabled");
    }
    const vehicle = this.selectedVehicle.record();
    const vin = this.isCompany() ? 'All' : vehicle?.vin;
    const warning = buildChangeWarning(this.scope(), vehicle?.plateNo);
    const message = this.isCompany() ? `${warning.message} ${companyWarning}` : warning.message;
    if (!(await this.questions.ask({ ...warning, message }))) return;
    const { lacking, saved } = sensorsToSave(sensors, this.isCompany());
    if (lacking) return this.dialogs.presentAlert('Alert', `Add device id in ${lacking.name}`);
    const request = post('/simcard/updatetemp', {
      ...this.session.user(),
      vin,
      tempVal: saved,
    });
    const isSaved = await this.serverActions.submit(request, {
      successResponse: { c: 'Changes saved' },
      refusalMessages: { f: 'Changes not saved' },
      showMessageAs: 'toast',
      safeToRepeat: true,
    });
    if (!isSaved) return;
    // The reloaded set-up may equal the one from before the removal, and then doesn't reset `removed`.
    this.removed.update(names => names.filter(name => !saved.some(({ sensor }) => sensor === name)));
    this.fields().reset();
    this.setup.reload();
  }

  protected async remove({ sensor, name, io }: TemperatureSensor) {
    const { vin, plateNo } = this.selectedVehicle.record()!;
    const message = `Are you sure you want to remove this ${name} device from ${plateNo}`;
    if (!(await this.questions.ask({ header: 'Warning', message, ok: 'Confirm', isDestructive: true }))) return;
    const removed = await this.serverActions.submit(post('/simcard/remove/io', { vin, io }), {
      successResponse: { Success: 'Device removed successfully' },
      refusalMessages: { 'No Data': 'Device not available' },
      showMessageAs: 'toast',
      safeToRepeat: true,
    });
    if (!removed) return this.setup.reload();
    this.removed.update(sensors => [...sensors, sensor]);
    this.change(sensor, withoutDevice);
    // The switch of the removed sensor may have been the only change.
    if (!this.hasChanges()) this.fields().reset();
  }

  /** Whether an entry differs from what the server has. Opening the choice of a device is no change. */
  private hasChanges() {
    const entered = this.sensors().map(sensor => ({ ...sensor, imeiVisible: false }));
    return JSON.stringify(entered) !== JSON.stringify(this.stored());
  }

  /** Changes a sensor as if the user had typed the values, so that the form has unsaved changes. */
  private enter(sensor: string, change: Partial<TemperatureSensor>) {
    this.change(sensor, change);
    this.fields().markAsDirty();
  }

  private change(sensor: string, change: Partial<TemperatureSensor>) {
    this.sensors.update(all => all.map(each => (each.sensor === sensor ? { ...each, ...change } : each)));
  }
}

const withoutDevice = { editEnable: false, imei: '' };

/** Returns the initial values of the form: a vehicle's own set-up, or the defaults for the whole company. */
const getInitialSensors = (vin: string | undefined, setup: string) => (vin ? readSensors(setup) : newSensors('0,0'));
