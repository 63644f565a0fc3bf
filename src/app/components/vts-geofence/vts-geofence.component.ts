import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { RestoreFocus } from '@app/blocks/resource-status/restore-focus';
import { ServerActions, reloadWhenStale } from '@app/blocks/server-actions';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { Saving } from '@app/blocks/record-form/saving';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, mapResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import type { LiveRecord } from '@app/services/live/live-record';
import { readBounds } from '@app/services/maps/geometry';
import { GeofenceListModelPage } from './geofence-list-model.page';
import { GeofenceModelPage } from './geofence-model.page';
import { TapOrHold } from './tap-or-hold';
import { toZoneSummaries, ZoneSummary, ZoneKind, zoneKinds, ZoneRecord } from './zone';
import { Operation, Zones } from './zones';

/** The company's zones: which of them a vehicle is in, or, for the whole fleet, the zones themselves. */
@Component({
  selector: 'app-vts-geofence',
  imports: [
    ResourceStatusComponent,
    RestoreFocus,
    IonButton,
    IonIcon,
    ModeSwitchComponent,
    ScrollEndComponent,
    TapOrHold,
  ],
  templateUrl: './vts-geofence.component.html',
  styleUrl: './vts-geofence.component.css',
})
export class VtsGeofenceComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);
  private readonly saving = inject(Saving);
  private readonly zones = inject(Zones);

  /** "All" for the zones themselves, anything else for those of a vehicle. */
  readonly type = input('vin');
  /** Set in the grid, which hands over the vehicle chosen there. Elsewhere it is the one chosen last. */
  readonly vinGrid = input<string>();
  readonly gridLiveChange = input<LiveRecord>();

  protected readonly isManaging = computed(() => !this.vinGrid() && this.type() === 'All');
  private readonly vehicle = computed(() => this.gridLiveChange() ?? this.selectedVehicle.record());
  private readonly vin = computed(() => this.vehicle()?.vin);

  protected readonly zoneKinds = zoneKinds;
  protected readonly zoneType = signal<ZoneKind>('Preferred');
  private readonly loaded = serverResource<Record<string, ZoneRecord[]>>(
    () => this.zones.load(this.zoneType(), this.vin()),
    {},
  );
  protected readonly entries = mapResource(this.loaded, zones =>
    toZoneSummaries(zones, this.isManaging() ? undefined : this.vin()),
  );
  protected readonly count = linkedSignal<unknown, number>({ source: this.zoneType, computation: () => 60 });

  /** After a change nothing acts on the zones until they have come again. */
  protected readonly isOld = computed(() => this.loaded.loading() || this.loaded.failed() || this.saving.isSaving());

  /** Whether a zone is on its way. Another form would open beneath its own. */
  protected readonly isComing = signal(false);

  /** Once zones have been picked, a tap picks too. */
  protected readonly isPicking = signal(false);
  /** Their ids, in the order picked. */
  protected readonly picked = linkedSignal<Record<string, ZoneRecord[]>, ZoneRecord['Status'][]>({
    source: this.loaded.value,
    computation: (zones, former) => {
      const there = new Set(toZoneSummaries(zones).map(({ record }) => record.Status));
      return former?.value.filter(id => there.has(id)) ?? [];
    },
  });

  constructor() {
    reloadWhenStale(this.loaded);
  }

  protected noteOf({ record, isInside }: ZoneSummary) {
    const radius = readBounds(record.Latlng)?.radius;
    return [radius && `${radius} m`, isInside && 'associated'].filter(Boolean).join(' · ');
  }

  protected async tap(entry: ZoneSummary) {
    if (this.isManaging()) await this.edit(entry);
    else if (this.isPicking()) this.pick(entry.record);
    else await this.dialogs.presentToast('press + icon to associate geo-fence to vehicle');
  }

  protected hold({ record }: ZoneSummary) {
    if (this.isManaging()) void this.dialogs.presentToast("Can't able to assign here!, Go to the vehicle and assign");
    else this.pick(record);
  }

  protected cancelSelected() {
    this.picked.set([]);
    this.loaded.reload();
  }

  protected async assign(operation: Operation, ids: ZoneRecord['Status'][]) {
    if (!(await this.zones.assign(this.vin()!, ids, operation))) return;
    this.picked.set([]);
    this.loaded.reload();
  }

  protected async listAssociated({ vehicles }: ZoneSummary) {
    if (!vehicles.length) return this.dialogs.presentToast('No vehicles associated');
    await this.popups.open(GeofenceListModelPage, { geozoneObject: vehicles, among: this.entries });
    this.loaded.reload();
  }

  protected async open() {
    await this.popups.open(GeofenceModelPage, { mode: 'add', vin: this.vin(), vinData: this.vehicle() });
    this.loaded.reload();
  }

  protected async delete(entry: ZoneSummary) {
    const { record, vehicles } = (await this.asOfNow(entry)) ?? {};
    if (!record) return;
    if (vehicles?.length) return this.dialogs.presentToast('Please disassociate vehicles to delete zone');
    const question = { header: 'Delete', message: 'Are you sure you want to delete this zone', removes: true };
    if ((await this.questions.ask(question)) && (await this.zones.delete(record))) this.loaded.reload();
  }

  protected async assignAll(operation: Operation) {
    const verb = operation === 'association' ? 'associate' : 'disassociate';
    const question = { header: 'Confirm', message: `Are you sure you want to ${verb} all vehicles?` };
    if ((await this.questions.ask({ ...question, ok: 'Yes', cancel: 'No' })) && (await this.zones.assignAll(operation)))
      this.loaded.reload();
  }

  private async edit(entry: ZoneSummary) {
    const present = await this.asOfNow(entry);
    if (!present) return;
    await this.popups.open(GeofenceModelPage, { mode: 'edit', vin: this.vin(), vinData: present.record });
    this.loaded.reload();
  }

  /** Somebody else may have changed a zone since the list came. */
  private async asOfNow({ record }: ZoneSummary) {
    this.isComing.set(true);
    const isNew = await this.serverActions.ensureFresh(this.loaded).finally(() => this.isComing.set(false));
    if (!isNew) return undefined;
    const present = this.entries.value().find(entry => entry.record.Status === record.Status);
    if (!present) void this.dialogs.presentToast(`${record.Zone} is no longer in the list.`, 'refusal');
    return present;
  }

  private pick({ Status: id }: ZoneRecord) {
    this.isPicking.set(true);
    this.picked.update(picked => (picked.includes(id) ? picked.filter(other => other !== id) : [...picked, id]));
  }
}
