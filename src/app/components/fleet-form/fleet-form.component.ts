import { Component, computed, DestroyRef, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { form, minLength, pattern, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { map } from 'rxjs';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { latest } from '@app/services/latest';
import { currentPosition } from '@app/services/phone/position';
import { Preferences } from '@app/services/server/preferences';
import { parseJson, Session } from '@app/services/session/session';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { LocationPicker, type PickedLocation } from '../lat-long-map-picker/location-picker';
import { OperatorformComponent } from '../operatorform/operatorform.component';
import { DurationFieldComponent } from './duration-field.component';
import { type FleetRow, isEdited, noOperator, readRow, refrigerator, type VehicleEntry } from './vehicle-entry';
import { inUse, VehicleSaving } from './vehicle-saving';

interface Operator {
  operatorID: string | number;
  name: string;
}

/** How long a new vehicle's form stays after the last step, in milliseconds. */
const farewell = 6000;

/** Adds a vehicle with its tracking device to the fleet; edits or deletes one when it gets its row. */
@Component({
  selector: 'app-fleet-form',
  imports: [
    formParts,
    DurationFieldComponent,
    IonButton,
    IonIcon,
    IonInput,
    IonProgressBar,
    IonSelect,
    IonSelectOption,
    PopupComponent,
  ],
  providers: [VehicleSaving],
  templateUrl: './fleet-form.component.html',
  styleUrl: './fleet-form.component.css',
})
export class FleetFormComponent {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly common = inject(CommonService);
  private readonly picker = inject(LocationPicker);
  private readonly popups = inject(Popups);
  private readonly preferences = inject(Preferences);
  private readonly questions = inject(Questions);
  private readonly saving = inject(VehicleSaving);
  private readonly session = inject(Session);

  /** The vehicle to edit, marked as such; nothing adds one. */
  readonly value = input<FleetRow>();

  protected readonly editing = computed(() => isEdited(this.value()));
  protected readonly isDeleteShow = computed(() => this.editing() && this.session.data('mainMenu')?.includes('Delete'));
  protected readonly hasManagers = edition().hasFleetManagers;

  private readonly manufactures = latest(() => this.preferences.read<string[]>('manufactures'), []);
  private readonly models = latest(() => this.preferences.read<string[]>('dealerModel'), []);
  private readonly operators = latest(() => this.getOperators(), []);
  private readonly vehicleTypes = latest(() => this.getModelType(), []);
  private readonly fleet = latest(() => this.getFleetManager(), []);
  private readonly lists = [this.manufactures, this.models, this.operators, this.vehicleTypes, this.fleet];

  protected readonly isListMissing = computed(() => this.lists.some(list => list.failed()));
  protected readonly fuelTypes = ['Petrol', 'Diesel', 'Gas'];
  protected readonly noOperator = noOperator;

  private readonly draft = linkedSignal(() => readRow(this.value()));

  protected readonly fleetLogin = form(
    this.draft,
    vehicle => {
      required(vehicle.imei);
      required(vehicle.plateNo);
      required(vehicle.vehicleType);
      required(vehicle.travelledKm, { when: () => !this.hasManagers });
      pattern(vehicle.travelledKm, /^\d*\.?\d*$/, { message: 'Please enter a number' });
      if (this.hasManagers) minLength(vehicle.fleetManager, 1, { message: 'Please choose at least one' });
      // These are stored as parts of one text.
      for (const part of [vehicle.km, vehicle.cost]) pattern(part, /^[^-]*$/, { message: 'Please leave out "-"' });
      pattern(vehicle.assertAddress, /^[^|]*$/, { message: 'Please leave out "|"' });
    },
    { submission: { action: () => this.fleetSubmition() } },
  );

  /** Those who see the vehicle already count, even where the list lacks them: else nobody could take it from them. */
  private readonly managers = computed(() => offer(this.fleet.value(), ...(this.value()?.alerts ?? [])));

  /** What a field offers: its list, and what it holds already. */
  protected readonly choices = computed(() => {
    const { manufacture, model, provider, vehicleType } = this.draft();
    return {
      manufacture: offer(this.manufactures.value(), manufacture),
      model: offer(this.models.value(), model),
      provider: offer(['Idea', 'Airtel', 'Vodafone', 'Bsnl'], provider),
      vehicleType: offer(this.vehicleTypes.value(), vehicleType),
      fleetManager: this.managers(),
      operator: this.operators.value(),
    };
  });

  protected readonly progress = this.saving.progress;
  protected readonly isAdded = computed(() => !!this.saving.addedVin());
  /** What the check of the typed IMEI has told; "unknown" may turn out to be new when the vehicle is saved. */
  protected readonly device = signal<'inStock' | 'new' | 'inUse' | 'unknown' | undefined>(undefined);
  protected readonly deviceNote = signal('');
  /** An asset location is stored for every edited vehicle, but with a new one only if it cools. */
  protected readonly hasLocation = computed(() => this.editing() || this.draft().vehicleType === refrigerator);

  private picked?: PickedLocation;
  private isLeft = false;

  constructor() {
    const imei = computed(() => this.draft().imei);
    effect(() => {
      const typed = imei();
      if (!this.editing()) untracked(() => void this.availableImei(typed));
    });
    inject(DestroyRef).onDestroy(() => (this.isLeft = true));
  }

  protected reload() {
    this.lists.filter(list => list.failed()).forEach(list => list.reload());
  }

  protected async addOperator() {
    await this.popups.open(OperatorformComponent);
    this.operators.reload();
  }

  protected async currentLocation() {
    const position = await currentPosition().catch(() => undefined);
    if (position) this.change({ assertLocation: `${position.lat},${position.lng}` });
  }

  protected async mapLocation() {
    const picked = await this.picker.pick(this.draft().assertLocation);
    if (!picked) return;
    this.picked = picked;
    this.change({ assertLocation: picked.location });
  }

  protected async deleteSelectedOperator() {
    const { vin, plateNo, imeiNo, operator: operatorId } = this.value()!;
    if (!(await this.questions.ask({ header: 'Are you sure?', message: 'You want to delete!' }))) return;
    const companyID = this.session.text('corpId');
    const isDeleted = await this.answers.tell(
      this.ajax.ajaxDeleteWithBody<unknown>(`${environment.serverUrl.web}/site/delete/vehicle`, {
        companyID,
        branchID: companyID,
        emailId: this.session.text('userName'),
        vin,
        plateNo,
        imeiNo,
        operatorId,
        effFrom: 'AM',
      }),
      {
        accepted: { when: answer => answer !== associated, say: 'Deleted successfully' },
        refused: 'Associated operator cannot be deleted',
        by: 'toast',
      },
    );
    if (isDeleted) await this.popups.close('deleted');
  }

  private async fleetSubmition() {
    const vehicle = this.draft();
    const zone = this.picked?.location === vehicle.assertLocation ? this.picked.zone : undefined;
    const surroundings = { managers: this.managers(), zone };
    const isSaved = await this.saving.fleetSubmition(
      vehicle,
      surroundings,
      this.editing() ? this.value()!.vin : undefined,
    );
    if (!isSaved) return;
    if (!this.editing()) await new Promise(resolve => setTimeout(resolve, farewell));
    if (!this.isLeft) await this.popups.close('saved');
  }

  private async availableImei(typed: string) {
    // The details of one device are not those of the next.
    if (this.device() === 'inStock') this.change({ serialNo: '', manufacture: '', model: '', provider: '' });
    this.device.set(undefined);
    this.deviceNote.set('');
    if (typed.length < 15) return;
    const checked = await this.saving.availableImei(typed).catch((refusal: Error) => refusal);
    if (this.draft().imei !== typed) return;
    if (checked instanceof Error) {
      this.device.set(checked.message === inUse ? 'inUse' : 'unknown');
      this.deviceNote.set(checked.message);
      await this.common.presentToast(checked.message);
    } else if (checked) {
      this.change(checked);
      this.device.set('inStock');
      const { manufacture, model, provider, serialNo } = this.draft();
      this.deviceNote.set(`In the inventory: ${manufacture} ${model}, ${provider} ${serialNo}`);
    } else {
      this.device.set('new');
      this.deviceNote.set('Not in the inventory yet: please add its details below.');
    }
  }

  private getOperators() {
    const url = `${environment.serverUrl.web}/operator/operatorinfo?${this.branch()}`;
    return this.ajax.ajaxPostMethodWithoutData(url).pipe(map(answer => parseJson<Operator[]>(answer) ?? null));
  }

  private getModelType() {
    const user = encodeURIComponent(this.session.text('userName')!);
    const url = `${environment.serverUrl.web}/device/assettype?companyId=${this.company()}&userId=${user}`;
    return this.ajax.ajaxGet<string[]>(url);
  }

  private getFleetManager() {
    const url = `${environment.serverUrl.web}/user/fleetmanager?${this.branch()}`;
    return this.ajax
      .ajaxGet<{ fleetManager: string }[]>(url)
      .pipe(map(answer => answer && answer.map(({ fleetManager }) => fleetManager)));
  }

  private branch() {
    return `companyId=${this.company()}&branchId=${this.company()}`;
  }

  private company() {
    return encodeURIComponent(this.session.text('corpId')!);
  }

  private change(change: Partial<VehicleEntry>) {
    this.draft.update(vehicle => ({ ...vehicle, ...change }));
  }
}

const associated = 'Operator is already Associated';

const offer = (list: string[], ...held: string[]) => [...new Set([...list, ...held.filter(Boolean)])];
