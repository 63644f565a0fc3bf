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
import { parseBounds } from '@app/services/maps/geometry';
import { GeofenceListModelPage } from './geofence-list-model.page';
import { GeofenceModelPage } from './geofence-model.page';
import { TapOrHold } from './tap-or-hold';
import { toZoneSummaries, ZoneSummary, ZoneKind, zoneKinds, ZoneRecord } from './zone';
import { Operation, Zones } from './zones';

/**
 * The company's zones. For a vehicle, the user associates them with it; for the whole fleet, the user edits the zones.
 */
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

  /** "All" for the whole fleet, anything else for a vehicle. */
  readonly type = input('vin');
  /** Set by the grid, together with the record of the vehicle that is selected there. */
  readonly vinGrid = input<string>();
  readonly gridLiveChange = input<LiveRecord>();

  /** Whether the user edits the zones, instead of associating them with a vehicle. */
  protected readonly isManaging = computed(() => !this.vinGrid() && this.type() === 'All');
  private readonly vehicle = computed(() => this.gridLiveChange() ?? this.selectedVehicle.record());
  private readonly vin = computed(() => this.vehicle()?.vin);

  protected readonly zoneKinds = zoneKinds;
  protected readonly zoneType = signal<ZoneKind>('Preferred');
  private readonly loadedZones = serverResource<Record<string, ZoneRecord[]>>(
    () => this.zones.load(this.zoneType(), this.vin()),
    {},
  );
  protected readonly zoneList = mapResource(this.loadedZones, zones =>
    toZoneSummaries(zones, this.isManaging() ? undefined : this.vin()),
  );
  /** Number of zones shown so far. The other type starts again with 60. */
  protected readonly count = linkedSignal<unknown, number>({ source: this.zoneType, computation: () => 60 });

  /** Whether the list may be outdated. Then its buttons are disabled. */
  protected readonly isOutdated = computed(
    () => this.loadedZones.loading() || this.loadedZones.failed() || this.saving.isSaving(),
  );

  /** Whether a zone is being reloaded before its form opens. The button for a new zone is disabled until then. */
  protected readonly isRefreshing = signal(false);

  /** Whether the user has selected zones by a long press. From then on, a tap selects zones too. */
  protected readonly isSelecting = signal(false);
  /** Ids of the selected zones, in the order of selection. Zones that are gone after a reload are left out. */
  protected readonly selectedIds = linkedSignal<Record<string, ZoneRecord[]>, ZoneRecord['Status'][]>({
    source: this.loadedZones.value,
    computation: (zones, previous) => {
      const currentIds = new Set(toZoneSummaries(zones).map(({ record }) => record.Status));
      return previous?.value.filter(id => currentIds.has(id)) ?? [];
    },
  });

  constructor() {
    reloadWhenStale(this.loadedZones);
  }

  protected describeZone({ record, isInside }: ZoneSummary) {
    const radius = parseBounds(record.Latlng)?.radius;
    return [radius && `${radius} m`, isInside && 'associated'].filter(Boolean).join(' · ');
  }

  protected async handleTap(zone: ZoneSummary) {
    if (this.isManaging()) await this.editZone(zone);
    else if (this.isSelecting()) this.toggleSelection(zone.record);
    else await this.dialogs.presentToast('press + icon to associate geo-fence to vehicle');
  }

  protected handleHold({ record }: ZoneSummary) {
    if (this.isManaging()) void this.dialogs.presentToast("Can't able to assign here!, Go to the vehicle and assign");
    else this.toggleSelection(record);
  }

  protected cancelSelected() {
    this.selectedIds.set([]);
    this.loadedZones.reload();
  }

  /** Associates the vehicle with the zones, or removes it from them. */
  protected async assign(operation: Operation, zoneIds: ZoneRecord['Status'][]) {
    if (!(await this.zones.assign(this.vin()!, zoneIds, operation))) return;
    this.selectedIds.set([]);
    this.loadedZones.reload();
  }

  protected async listAssociated({ vehicles }: ZoneSummary) {
    if (!vehicles.length) return this.dialogs.presentToast('No vehicles associated');
    await this.popups.open(GeofenceListModelPage, { geozoneObject: vehicles, zoneList: this.zoneList });
    this.loadedZones.reload();
  }

  protected async addZone() {
    await this.popups.open(GeofenceModelPage, { mode: 'add', vin: this.vin(), vinData: this.vehicle() });
    this.loadedZones.reload();
  }

  protected async deleteZone(zone: ZoneSummary) {
    const currentZone = await this.findCurrentZone(zone);
    if (!currentZone) return;
    if (currentZone.vehicles.length) {
      return this.dialogs.presentToast('Please disassociate vehicles to delete zone');
    }
    const question = { header: 'Delete', message: 'Are you sure you want to delete this zone', isDestructive: true };
    if (!(await this.questions.ask(question))) return;
    if (await this.zones.delete(currentZone.record)) this.loadedZones.reload();
  }

  protected async assignAll(operation: Operation) {
    const verb = operation === 'association' ? 'associate' : 'disassociate';
    const question = {
      header: 'Confirm',
      message: `Are you sure you want to ${verb} all vehicles?`,
      ok: 'Yes',
      cancel: 'No',
    };
    if (!(await this.questions.ask(question))) return;
    if (await this.zones.assignAll(operation)) this.loadedZones.reload();
  }

  private async editZone(zone: ZoneSummary) {
    const currentZone = await this.findCurrentZone(zone);
    if (!currentZone) return;
    await this.popups.open(GeofenceModelPage, { mode: 'edit', vin: this.vin(), vinData: currentZone.record });
    this.loadedZones.reload();
  }

  /** Returns the zone as the server has it now, because another user may have changed it. `undefined` if it is gone. */
  private async findCurrentZone({ record }: ZoneSummary) {
    this.isRefreshing.set(true);
    const isFresh = await this.serverActions.ensureFresh(this.loadedZones).finally(() => this.isRefreshing.set(false));
    if (!isFresh) return undefined;
    const currentZone = this.zoneList.value().find(zone => zone.record.Status === record.Status);
    if (!currentZone) void this.dialogs.presentToast(`${record.Zone} is no longer in the list.`, 'refusal');
    return currentZone;
  }

  private toggleSelection({ Status: id }: ZoneRecord) {
    this.isSelecting.set(true);
    this.selectedIds.update(ids => (ids.includes(id) ? ids.filter(otherId => otherId !== id) : [...ids, id]));
  }
}
