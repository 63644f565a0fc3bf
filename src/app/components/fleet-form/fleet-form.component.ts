import { Component, computed, DestroyRef, effect, inject, input, signal, untracked } from '@angular/core';
import { metadata, minLength, readonly, REQUIRED, required, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { mustBeOdometer } from '@app/blocks/form/numbers';
import { Popup } from '@app/blocks/popup/popup';
import { Popups } from '@app/blocks/popup/popups';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Dialogs } from '@app/services/dialogs';
import { mayHaveChoices, mapResource } from '@app/services/server-resource';
import { zoneAround } from '@app/services/maps/geometry';
import { currentPosition, positionNotFoundText } from '@app/services/phone/position';
import { Rights } from '@app/services/session/rights';
import { edition } from '@env/editions';
import { VehicleFitting, noManager, Refusal } from '../vehicle-fitting/vehicle-fitting';
import { LocationPicker, type PickedLocation } from '../lat-long-map-picker/location-picker';
import { readPosition } from '../map-search/read-position';
import { OperatorformComponent } from '../operatorform/operatorform.component';
import { AddingProgress } from './adding-progress';
import { ChoiceLists } from './choice-lists';
import { DeviceRegistration, inUse } from './device-registration';
import { DurationFieldComponent } from './duration-field.component';
import { FleetWay } from './fleet-way';
import { deletionQuestion, vehicleDeletion } from './vehicle-deletion';
import { type FleetRow, isCooled, isEdited, managersOf, noOperator, readRow, type VehicleEntry } from './vehicle-entry';
import { VehicleSaving } from './vehicle-saving';

/** How long a new vehicle's form stays after the last step, in milliseconds. */
const farewell = 6000;
/** Of the zone around an asset's location that was not picked on the map, in metres. */
const usualRadius = 500;

const without =
  (mark: string) =>
  ({ value }: { value: () => string }) =>
    value().includes(mark) ? { kind: 'separator', message: `Please leave out "${mark}"` } : undefined;

/** Adds a vehicle with its tracking device to the fleet; edits or deletes one when it gets its row. */
@Component({
  selector: 'app-fleet-form',
  imports: [DurationFieldComponent, IonButton, IonIcon, IonProgressBar, recordParts],
  providers: [AddingProgress, ChoiceLists, DeviceRegistration, VehicleFitting, VehicleSaving],
  templateUrl: './fleet-form.component.html',
  styleUrl: './fleet-form.component.css',
})
export class FleetFormComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly picker = inject(LocationPicker);
  readonly popup = inject<Popup<string>>(Popup);
  private readonly popups = inject(Popups);
  private readonly registration = inject(DeviceRegistration);
  private readonly rights = inject(Rights);
  private readonly saving = inject(VehicleSaving);
  private readonly way = inject(FleetWay);
  protected readonly lists = inject(ChoiceLists);
  protected readonly progress = inject(AddingProgress);

  private readonly left = new Promise<void>(resolve => inject(DestroyRef).onDestroy(resolve));

  /** The vehicle to edit, marked as such; nothing adds one. */
  readonly value = input<FleetRow>();

  protected readonly editing = computed(() => isEdited(this.value()));
  protected readonly hasManagers = edition().hasFleetManagers;
  protected readonly fuelTypes = ['Petrol', 'Diesel', 'Gas'];

  protected readonly vehicle = recordForm({
    record: computed(() => (this.editing() ? this.value() : undefined)),
    defaults: () => readRow(this.value(), this.way.odometer),
    fromRecord: row => readRow(row),
    optional: 'all',
    allowStoredGaps: true,
    numberFields: ['odometer'],
    rules: (vehicle, isGap) => {
      required(vehicle.imei);
      readonly(vehicle.imei, () => this.editing() || this.isAdded());
      required(vehicle.plateNo, { when: () => !isGap('plateNo') });
      required(vehicle.vehicleType, { when: () => !isGap('vehicleType') });
      required(vehicle.odometer, { when: () => !this.hasManagers && !isGap('odometer') });
      mustBeOdometer(vehicle.odometer);
      if (this.hasManagers) {
        const hasToChoose = () => mayHaveChoices(this.lists.managers) && !isGap('managers');
        minLength(vehicle.managers, () => (hasToChoose() ? 1 : undefined), { message: 'Please choose at least one' });
        metadata(vehicle.managers, REQUIRED, hasToChoose);
      }
      // These are stored as parts of one text.
      for (const part of [vehicle.mileage, vehicle.fuelCost]) validate(part, without('-'));
      validate(vehicle.address, without('|'));
      // Without a position there would be no zone around it.
      validate(vehicle.location, ({ value, valueOf }) =>
        isCooled(valueOf(vehicle.vehicleType)) && value().trim() && !readPosition(value())
          ? { kind: 'position', message: 'Please enter latitude and longitude, such as 13.05, 80.27' }
          : undefined,
      );
    },
    save: (vehicle, edited) => this.save(vehicle, edited),
    dedupeKey: ({ imei }) => imei,
    removal: {
      when: () => this.rights.can('Delete'),
      ask: deletionQuestion,
      deletion: vehicleDeletion(),
    },
    afterSaving: async () => {
      // Nothing is on its way any more: whoever leaves sooner finds the vehicle in the list.
      this.popup.forms.clear();
      if (!this.editing()) await Promise.race([this.left, new Promise(resolve => setTimeout(resolve, farewell))]);
      await this.popup.close('saved');
    },
  });
  private readonly draft = computed(() => this.vehicle.entries().value());

  /** Those who see the vehicle already count among them: else nobody could take it from them. */
  protected readonly managers = mapResource(this.lists.managers, names => [
    ...new Set([...names, ...managersOf(this.value() ?? {})]),
  ]);

  protected readonly nameOfManager = (id: string) => (id === noManager ? 'No fleet manager' : id);

  protected readonly operators = mapResource(this.lists.operators, operators => [
    noOperator,
    ...operators.flatMap(({ operatorID }) => operatorID ?? []).map(String),
  ]);
  protected readonly nameOfOperator = (id: string) =>
    id === noOperator
      ? 'No operator'
      : (this.lists.operators.value().find(({ operatorID }) => String(operatorID) === id)?.name ?? id);

  protected readonly isAdded = computed(() => !!this.saving.addedVin());
  /** What the check of the typed IMEI has told; "unknown" may turn out to be new when the vehicle is saved. */
  protected readonly device = signal<'inStock' | 'new' | 'inUse' | 'unknown' | undefined>(undefined);
  protected readonly deviceNote = signal('');
  /** An asset location is stored for every edited vehicle, but with a new one only if it cools. */
  protected readonly hasLocation = computed(() => this.editing() || isCooled(this.draft().vehicleType));

  private picked?: PickedLocation;

  constructor() {
    const imei = computed(() => this.draft().imei);
    effect(() => {
      const typed = imei();
      if (!this.editing()) untracked(() => void this.checkDevice(typed));
    });
    // A company without fleet managers has nobody to choose. A stored vehicle may lack them.
    effect(() => {
      const managers = this.managers.value();
      if (!this.hasManagers || this.editing() || this.draft().managers.length || managers.join() !== noManager) return;
      untracked(() => this.change({ managers }));
    });
  }

  protected async addOperator() {
    await this.popups.open(OperatorformComponent);
    this.lists.operators.reload();
  }

  protected async useMyPosition() {
    const position = await currentPosition().catch(() => undefined);
    if (position) this.change({ location: `${position.lat},${position.lng}` });
    else await this.dialogs.presentToast(positionNotFoundText, 'refusal');
  }

  protected async chooseOnMap() {
    const picked = await this.picker.pick(this.draft().location);
    if (!picked) return;
    this.picked = picked;
    this.change({ location: picked.location });
  }

  private save(vehicle: VehicleEntry, edited?: FleetRow) {
    const place = readPosition(vehicle.location);
    const zone =
      this.picked?.location === vehicle.location ? this.picked.zone : place && zoneAround(place, usualRadius);
    return this.saving.save(vehicle, { managers: this.managers.value(), zone }, edited);
  }

  private async checkDevice(typed: string) {
    // The details of one device are not those of the next.
    if (this.device() === 'inStock') this.change({ simNumber: '', manufacturer: '', model: '', provider: '' });
    this.device.set(undefined);
    this.deviceNote.set('');
    if (typed.length < 15) return;
    const checked = await this.registration.check(typed).catch((reason: unknown) => {
      if (reason instanceof Refusal) return reason;
      throw reason;
    });
    if (this.draft().imei !== typed) return;
    if (checked instanceof Refusal) {
      this.device.set(checked.message === inUse ? 'inUse' : 'unknown');
      this.deviceNote.set(checked.message);
      await this.dialogs.presentToast(checked.message, 'refusal');
    } else if (checked) {
      this.change(checked);
      this.device.set('inStock');
      const { manufacturer, model, provider, simNumber } = this.draft();
      const details = [`${manufacturer} ${model}`, `${provider} ${simNumber}`].map(text => text.trim()).filter(Boolean);
      this.deviceNote.set(details.length ? `In the inventory: ${details.join(', ')}` : 'In the inventory');
    } else {
      this.device.set('new');
      this.deviceNote.set('Not in the inventory yet: please add its details below.');
    }
  }

  private change(change: Partial<VehicleEntry>) {
    this.vehicle.entries().value.update(vehicle => ({ ...vehicle, ...change }));
  }
}
