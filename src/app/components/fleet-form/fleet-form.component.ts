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

/** Milliseconds that the form stays open after a vehicle was added, so that the user can read the last steps. */
const closeDelay = 6000;
/** In metres, for a location that the user has typed. A location picked on the map comes with a zone of its own. */
const defaultZoneRadius = 500;

/** Form rule: the text must not contain the separator, because the vehicle's record joins several fields with it. */
const mustNotContain = (text: SchemaPath<string>, separator: string) =>
  validate(text, ({ value }) =>
    value().includes(separator) ? { kind: 'separator', message: `Please leave out "${separator}"` } : undefined,
  );

/** Form that adds a vehicle with its device to the fleet, or edits or deletes a vehicle. */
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

  /** Vehicle to edit. Without a vehicle, or with one that is not marked for editing, the form adds a vehicle. */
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
        // The user can't correct a hidden field, so it must not prevent saving.
        hidden(field, { when: () => !this.hasLocation() });
        // Refrigerated vehicles need a location and an address, even if the stored record has none.
        required(field, { when: ({ valueOf }) => isRefrigerated(valueOf(vehicle.vehicleType)) });
      }
      // A refrigerated vehicle gets a zone around its location, which needs coordinates.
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
      // Everything is saved: closing the form before the delay is over must not ask about unsaved changes.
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
   * The company's fleet managers, and those of the vehicle. The vehicle may still have a manager who is no longer in
   * the company's list. Show this manager too, so that the user can remove them.
   */
  protected readonly managers = mapResource(this.choices.managers, names => [
    ...new Set([...names, ...getManagers(this.value() ?? {})]),
  ]);

  protected readonly getManagerName = (id: string) => (id === noManager ? 'No fleet manager' : id);

  /** Ids of the operators to choose from. */
  protected readonly operators = mapResource(this.choices.operators, operators => {
    const ids = operators.map(({ operatorID }) => operatorID).filter(hasValue);
    return [noOperator, ...ids.map(String)];
  });
  protected readonly getOperatorName = (id: string) => {
    if (id === noOperator) return 'No operator';
    return this.choices.operators.value().find(({ operatorID }) => String(operatorID) === id)?.name ?? id;
  };

  /** Whether the server has added the vehicle. A later step may have failed, so the form may still be open. */
  protected readonly isAdded = computed(() => !!this.vehicleSaver.addedVin());
  /**
   * Result of the check of the IMEI; `undefined` before the check. With "unknown" the check has failed, so the form
   * asks for the details of the device, as for a "new" one.
   */
  protected readonly deviceStatus = signal<'inInventory' | 'new' | 'inUse' | 'unknown' | undefined>(undefined);
  /** Hint below the IMEI field. */
  protected readonly deviceHint = signal('');
  /** The server stores a location for every edited vehicle, but for a new vehicle only if it is refrigerated. */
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
    const position = await getCurrentPosition().catch(() => undefined);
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
    // The user may have chosen another vehicle type after entering a location, which is hidden now.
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
    // Only clear details that came from the inventory. Those that the user has entered stay.
    const hasInventoryDetails = this.deviceStatus() === 'inInventory';
    if (hasInventoryDetails) this.updateForm({ simNumber: '', manufacturer: '', model: '', provider: '' });
    this.deviceStatus.set(undefined);
    this.deviceHint.set('');
  }

  private askForDeviceDetails() {
    this.deviceStatus.set('new');
    this.deviceHint.set('Not in the inventory yet: please add its details below.');
  }

  private showInventoryDetails(details: Partial<VehicleFormValue>) {
    this.updateForm(details);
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
