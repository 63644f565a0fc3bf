import { Component, computed, DestroyRef, effect, inject, input, signal, untracked } from '@angular/core';
import {
  hidden,
  metadata,
  minLength,
  readonly,
  REQUIRED,
  required,
  SchemaPath,
  validate,
} from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { mustBeOdometer } from '@app/blocks/form/numbers';
import { Popup } from '@app/blocks/popup/popup';
import { Popups } from '@app/blocks/popup/popups';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Dialogs } from '@app/services/dialogs';
import { hasValue } from '@app/services/missing-values';
import { isKnownToBeEmpty, mapResource } from '@app/services/server-resource';
import { formatZone } from '@app/services/maps/geometry';
import { getCurrentPosition, positionNotFoundText } from '@app/services/phone/position';
import { Rights } from '@app/services/session/rights';
import { edition } from '@env/editions';
import { VehicleRegistration, noManager, VehicleSetupError } from '../vehicle-registration/vehicle-registration';
import { LocationPicker, type PickedLocation } from '../lat-long-map-picker/location-picker';
import { parsePosition } from '../map-search/parse-position';
import { OperatorformComponent } from '../operatorform/operatorform.component';
import { AddVehicleProgress } from './add-vehicle-progress';
import { VehicleChoices } from './vehicle-choices';
import { DeviceRegistration, deviceInUseMessage, imeiLength } from './device-registration';
import { DurationFieldComponent } from './duration-field.component';
import { FleetConfig } from './fleet-config';
import { deletionQuestion, createVehicleDeletion } from './vehicle-deletion';
import {
  type VehicleRow,
  isRefrigerated,
  isMarkedForEditing,
  getManagers,
  noOperator,
  toFormValue,
  toNewFormValue,
  type VehicleFormValue,
} from './vehicle-form-value';
import { VehicleSaver } from './vehicle-saver';

/**
 * How long the form stays open after adding a vehicle, in milliseconds. This gives the user time to read the last
 * steps.
 */
const closeDelay = 6000;
/** Zone radius in metres, for locations that weren't picked on the map. The map picker provides its own zone. */
const defaultZoneRadius = 500;

const emptyDeviceDetails = { simNumber: '', manufacturer: '', model: '', provider: '' };

/**
 * Validation rule that rejects text containing the separator, because we use it to join several fields in the vehicle's
 * record.
 */
const mustNotContain = (text: SchemaPath<string>, separator: string) =>
  validate(text, ({ value }) =>
    value().includes(separator) ? { kind: 'separator', message: `Please leave out "${separator}"` } : undefined,
  );

/** Form for adding a vehicle and its device to the fleet, and for editing or deleting existing vehicles. */
@Component({
  selector: 'app-fleet-form',
  imports: [DurationFieldComponent, IonButton, IonIcon, IonProgressBar, recordParts],
  providers: [AddVehicleProgress, VehicleChoices, DeviceRegistration, VehicleRegistration, VehicleSaver],
  templateUrl: './fleet-form.component.html',
  styleUrl: './fleet-form.component.css',
})
export class FleetFormComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly locationPicker = inject(LocationPicker);
  readonly popup = inject<Popup<string>>(Popup);
  private readonly popups = inject(Popups);
  private readonly deviceRegistration = inject(DeviceRegistration);
  private readonly rights = inject(Rights);
  private readonly vehicleSaver = inject(VehicleSaver);
  private readonly config = inject(FleetConfig);
  protected readonly choices = inject(VehicleChoices);
  protected readonly progress = inject(AddVehicleProgress);

  private readonly destroyed = new Promise<void>(resolve => inject(DestroyRef).onDestroy(resolve));

  /** The vehicle to edit. If it's missing or isn't marked for editing, the form adds a new vehicle instead. */
  readonly value = input<VehicleRow>();

  protected readonly editing = computed(() => isMarkedForEditing(this.value()));
  protected readonly hasManagers = edition().hasFleetManagers;
  protected readonly fuelTypes = ['Petrol', 'Diesel', 'Gas'];

  protected readonly vehicle = recordForm({
    editedRecord: computed(() => (this.editing() ? this.value() : undefined)),
    defaults: () => toNewFormValue(this.value(), this.config.defaultOdometer),
    fromRecord: toFormValue,
    optionalFields: 'all',
    allowMissingStoredValues: true,
    numberFields: ['odometer'],
    rules: (vehicle, isGap) => {
      required(vehicle.imei);
      readonly(vehicle.imei, () => this.editing() || this.isAdded());
      required(vehicle.plateNo, { when: () => !isGap('plateNo') });
      required(vehicle.vehicleType, { when: () => !isGap('vehicleType') });
      required(vehicle.odometer, { when: () => !this.hasManagers && !isGap('odometer') });
      mustBeOdometer(vehicle.odometer);
      if (this.hasManagers) {
        const isManagerRequired = () => !isKnownToBeEmpty(this.choices.managers) && !isGap('managers');
        minLength(vehicle.managers, () => (isManagerRequired() ? 1 : undefined), {
          message: 'Please choose at least one',
        });
        metadata(vehicle.managers, REQUIRED, isManagerRequired);
      }
      mustNotContain(vehicle.mileage, '-');
      mustNotContain(vehicle.fuelCost, '-');
      for (const field of [vehicle.location, vehicle.address]) {
        mustNotContain(field, '|');
        // The user can't correct a hidden field, so don't let it block saving.
        hidden(field, { when: () => !this.hasLocation() });
        // Refrigerated vehicles always need a location and an address, even if the stored record lacks them.
        required(field, { when: ({ valueOf }) => isRefrigerated(valueOf(vehicle.vehicleType)) });
      }
      // New refrigerated vehicles get a zone around their location, so the location has to be a pair of coordinates.
      validate(vehicle.location, ({ value, valueOf }) =>
        isRefrigerated(valueOf(vehicle.vehicleType)) && value().trim() && !parsePosition(value())
          ? { kind: 'position', message: 'Please enter latitude and longitude, such as 13.05, 80.27' }
          : undefined,
      );
    },
    validate: () => this.findMissingLocationError(),
    showProblemAs: 'toast',
    problemTone: 'error',
    save: (vehicle, editedRow) => this.save(vehicle, editedRow),
    dedupeKey: ({ imei }) => imei,
    removal: {
      when: () => this.rights.can('Delete'),
      confirmation: deletionQuestion,
      deletion: createVehicleDeletion(),
    },
    afterSaving: async () => {
      // Everything has been saved, so don't warn about unsaved changes if the user closes the form during the delay.
      this.popup.forms.clear();
      if (!this.editing()) {
        const delay = new Promise(resolve => setTimeout(resolve, closeDelay));
        await Promise.race([this.destroyed, delay]);
      }
      await this.popup.close('saved');
    },
  });
  private readonly formValue = computed(() => this.vehicle.entries().value());

  /**
   * The fleet managers to choose from. Includes the vehicle's current managers even if they're missing from the
   * company's list, because the user couldn't remove them otherwise.
   */
  protected readonly managers = mapResource(this.choices.managers, names => [
    ...new Set([...names, ...getManagers(this.value() ?? {})]),
  ]);

  protected readonly getManagerName = (id: string) => (id === noManager ? 'No fleet manager' : id);

  /** IDs of the operators to choose from, starting with "No operator". */
  protected readonly operators = mapResource(this.choices.operators, operators => {
    const ids = operators.map(({ operatorID }) => operatorID).filter(hasValue);
    return [noOperator, ...ids.map(String)];
  });
  /** Returns the operator's name. If other operators share it, adds the phone number, or the ID if there's none. */
  protected readonly getOperatorName = (id: string) => {
    if (id === noOperator) return 'No operator';
    const operators = this.choices.operators.value();
    const operator = operators.find(({ operatorID }) => String(operatorID) === id);
    const name = operator?.name ?? id;
    const hasNamesake = !!name && operators.some(other => other !== operator && other.name === name);
    return hasNamesake ? `${name}, ${operator?.telNo || id}` : name;
  };

  /** Whether the server has added the vehicle. If a later step fails, the form stays open. */
  protected readonly isAdded = computed(() => !!this.vehicleSaver.addedVin());
  /**
   * Result of the IMEI check, or `undefined` before the check. If the check fails, the status is "unknown" and the form
   * asks for the device's details, just as it does for a "new" device.
   */
  protected readonly deviceStatus = signal<'inInventory' | 'new' | 'inUse' | 'unknown' | undefined>(undefined);
  /** Hint below the IMEI field. */
  protected readonly deviceHint = signal('');
  /**
   * Whether the form asks for a location. The server stores one for every vehicle that's edited, but new vehicles only
   * get one if they're refrigerated.
   */
  protected readonly hasLocation = computed(
    (): boolean => this.editing() || isRefrigerated(this.formValue().vehicleType),
  );

  private pickedLocation?: PickedLocation;

  constructor() {
    const imei = computed(() => this.formValue().imei);
    effect(() => {
      const currentImei = imei();
      if (!this.editing()) untracked(() => void this.updateDeviceStatus(currentImei));
    });
    // Preselect "No fleet manager" for a new vehicle if the company has no managers.
    effect(() => {
      const managers = this.managers.value();
      const hasOnlyPlaceholder = managers.length === 1 && managers[0] === noManager;
      if (!hasOnlyPlaceholder || !this.hasManagers || this.editing()) return;
      const hasSelection = this.formValue().managers.length > 0;
      if (!hasSelection) untracked(() => this.updateForm({ managers }));
    });
  }

  protected async addOperator() {
    await this.popups.open(OperatorformComponent);
    this.choices.operators.reload();
  }

  protected async useMyPosition() {
    const previousLocation = this.formValue().location;
    const position = await getCurrentPosition().catch(() => undefined);
    const hasEnteredLocation = this.formValue().location !== previousLocation;
    if (hasEnteredLocation) return;
    if (position) this.updateForm({ location: `${position.lat},${position.lng}` });
    else await this.dialogs.presentToast(positionNotFoundText, 'error');
  }

  protected async chooseOnMap() {
    const pickedLocation = await this.locationPicker.pickLocation(this.formValue().location);
    if (!pickedLocation) return;
    this.pickedLocation = pickedLocation;
    this.updateForm({ location: pickedLocation.location });
  }

  /** Returns an error if the location or address is required and missing. */
  private findMissingLocationError(): string | undefined {
    const { location, address } = this.vehicle.entries;
    const isMissing = [location, address].some(field => field().getError('required'));
    return isMissing ? 'Please enter assert location and address' : undefined;
  }

  private save(formValue: VehicleFormValue, editedRow?: VehicleRow) {
    // The user may have entered a location and then switched to a vehicle type that doesn't need one, so drop the
    // hidden values.
    const vehicle = this.hasLocation() ? formValue : { ...formValue, location: '', address: '' };
    const zoneCircle = this.getZoneCircle(vehicle.location);
    return this.vehicleSaver.save(vehicle, { allManagers: this.managers.value(), zoneCircle }, editedRow);
  }

  private getZoneCircle(location: string) {
    if (this.pickedLocation?.location === location) return this.pickedLocation.zone;
    const position = parsePosition(location);
    return position && formatZone(position, defaultZoneRadius);
  }

  private async updateDeviceStatus(imei: string) {
    this.clearPreviousDevice();
    const isComplete = imei.length >= imeiLength;
    if (!isComplete) return;

    const hasImeiChanged = () => this.formValue().imei !== imei;
    try {
      const { isInInventory, details } = await this.deviceRegistration.checkDevice(imei);
      if (hasImeiChanged()) return;
      if (isInInventory) this.showInventoryDetails(details);
      else this.askForDeviceDetails();
    } catch (error) {
      if (!(error instanceof VehicleSetupError)) throw error;
      if (!hasImeiChanged()) await this.showDeviceError(error.message);
    }
  }

  private clearPreviousDevice() {
    // Only clear the details if they came from the inventory, not if the user entered them.
    const hasInventoryDetails = this.deviceStatus() === 'inInventory';
    if (hasInventoryDetails) this.updateForm(emptyDeviceDetails);
    this.deviceStatus.set(undefined);
    this.deviceHint.set('');
  }

  private askForDeviceDetails() {
    this.deviceStatus.set('new');
    this.deviceHint.set('Not in the inventory yet: please add its details below.');
  }

  private showInventoryDetails(details: Partial<VehicleFormValue>) {
    // The inventory may lack some details, and the user may have entered those of another device before.
    this.updateForm({ ...emptyDeviceDetails, ...details });
    this.deviceStatus.set('inInventory');
    const { manufacturer, model, provider, simNumber } = this.formValue();
    const shownDetails = [`${manufacturer} ${model}`, `${provider} ${simNumber}`]
      .map(text => text.trim())
      .filter(text => text);
    this.deviceHint.set(shownDetails.length ? `In the inventory: ${shownDetails.join(', ')}` : 'In the inventory');
  }

  private async showDeviceError(message: string) {
    this.deviceStatus.set(message === deviceInUseMessage ? 'inUse' : 'unknown');
    this.deviceHint.set(message);
    await this.dialogs.presentToast(message, 'error');
  }

  private updateForm(changes: Partial<VehicleFormValue>) {
    this.vehicle.entries().value.update(vehicle => ({ ...vehicle, ...changes }));
  }
}
