import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { RestoreFocus } from '@app/blocks/resource-status/restore-focus';
import { ServerActions, followListUpdates } from '@app/blocks/server-actions';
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
import { toZoneSummaries, ZoneSummary, ZoneType, zoneTypes, ZoneRecord } from './zone';
import { AssociationChange, Zones } from './zones';

const initialZoneCount = 60;

/**
 * Lists the company's zones. If the list is for a single vehicle, the user can associate that vehicle with zones. If
 * it's for the whole fleet, tapping a zone opens it for editing.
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

  /** "All" if the list is for the whole fleet. Any other value means that it's for a single vehicle. */
  readonly type = input('vin');
  /**
   * VIN of the vehicle selected in the grid. Only set if the list is a side panel there, in which case it's always for
   * that vehicle, whatever the `type`.
   */
  readonly vinGrid = input<string>();
  readonly gridLiveChange = input<LiveRecord>();

  /** Whether the list is for editing zones, rather than for associating them with a vehicle. */
  protected readonly isManagingZones = computed(() => !this.vinGrid() && this.type() === 'All');
  private readonly vehicle = computed(() => this.gridLiveChange() ?? this.selectedVehicle.record());
  private readonly vin = computed(() => this.vehicle()?.vin);

  protected readonly zoneTypes = zoneTypes;
  protected readonly zoneType = signal<ZoneType>('Preferred');
  private readonly loadedZones = serverResource<Record<string, ZoneRecord[]>>(
    () => this.zones.load(this.zoneType(), this.vin()),
    {},
  );
  protected readonly zoneList = mapResource(this.loadedZones, zones =>
    toZoneSummaries(zones, this.isManagingZones() ? undefined : this.vin()),
  );
  /** How many zones to render. Grows as the user scrolls, and is reset when they switch to the other zone type. */
  protected readonly shownCount = linkedSignal<unknown, number>({
    source: this.zoneType,
    computation: () => initialZoneCount,
  });

  /** Whether the list may be out of date, in which case its buttons are disabled. */
  protected readonly isOutdated = computed(
    () => this.loadedZones.loading() || this.loadedZones.failed() || this.saving.isSaving(),
  );

  /**
   * Whether we're refreshing the list before editing or deleting a zone. Meanwhile, the buttons above the list are
   * disabled.
   */
  protected readonly isRefreshing = signal(false);

  /** Set once the user has selected a zone with a long press. From then on, a simple tap selects zones, too. */
  protected readonly isSelecting = signal(false);
  /** IDs of the selected zones, in the order they were selected. Zones that are gone after a reload are dropped. */
  protected readonly selectedZoneIds = linkedSignal<Record<string, ZoneRecord[]>, ZoneRecord['Status'][]>({
    source: this.loadedZones.value,
    computation: (zones, previous) => {
      const currentIds = new Set(toZoneSummaries(zones).map(({ record }) => record.Status));
      return previous?.value.filter(id => currentIds.has(id)) ?? [];
    },
  });

  constructor() {
    followListUpdates(this.loadedZones);
  }

  protected describeZone({ record, isAssociated }: ZoneSummary) {
    const radius = parseBounds(record.Latlng)?.radius;
    const radiusText = radius ? `${radius} m` : '';
    const associationText = isAssociated ? 'associated' : '';
    return [radiusText, associationText].filter(text => text).join(' · ');
  }

  protected async handleTap(zone: ZoneSummary) {
    if (this.isManagingZones()) await this.editZone(zone);
    else if (this.isSelecting()) this.toggleSelection(zone.record);
    else await this.dialogs.presentToast('press + icon to associate geo-fence to vehicle');
  }

  protected handleHold({ record }: ZoneSummary) {
    if (this.isManagingZones())
      void this.dialogs.presentToast("Can't able to assign here!, Go to the vehicle and assign");
    else this.toggleSelection(record);
  }

  protected cancelSelected() {
    this.selectedZoneIds.set([]);
    this.loadedZones.reload();
  }

  protected async changeAssociations(operation: AssociationChange, zoneIds: ZoneRecord['Status'][]) {
    if (!(await this.zones.changeAssociations(this.vin()!, zoneIds, operation))) return;
    // Keep zones that the user has selected in the meantime.
    this.selectedZoneIds.update(selectedIds => selectedIds.filter(id => !zoneIds.includes(id)));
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
    const currentZone = await this.loadCurrentZone(zone);
    if (!currentZone) return;
    if (currentZone.vehicles.length) {
      return this.dialogs.presentToast('Please disassociate vehicles to delete zone');
    }
    const question = { header: 'Delete', message: 'Are you sure you want to delete this zone', isDestructive: true };
    if (!(await this.questions.ask(question))) return;
    if (await this.zones.delete(currentZone.record)) this.loadedZones.reload();
  }

  protected async changeAllAssociations(operation: AssociationChange) {
    const verb = operation === 'association' ? 'associate' : 'disassociate';
    const question = {
      header: 'Confirm',
      message: `Are you sure you want to ${verb} all vehicles?`,
      okLabel: 'Yes',
      cancelLabel: 'No',
    };
    if (!(await this.questions.ask(question))) return;
    if (await this.zones.changeAllAssociations(operation)) this.loadedZones.reload();
  }

  private async editZone(zone: ZoneSummary) {
    const currentZone = await this.loadCurrentZone(zone);
    if (!currentZone) return;
    await this.popups.open(GeofenceModelPage, { mode: 'edit', vin: this.vin(), vinData: currentZone.record });
    this.loadedZones.reload();
  }

  /**
   * Refreshes the list if necessary, because another user may have changed the zone, and returns the zone's current
   * data. If the zone is gone or the list can't be loaded, tells the user and returns `undefined`.
   */
  private async loadCurrentZone({ record }: ZoneSummary) {
    this.isRefreshing.set(true);
    const isFresh = await this.serverActions.ensureFresh(this.loadedZones).finally(() => this.isRefreshing.set(false));
    if (!isFresh) return undefined;
    const currentZone = this.zoneList.value().find(zone => zone.record.Status === record.Status);
    if (!currentZone) void this.dialogs.presentToast(`${record.Zone} is no longer in the list.`, 'error');
    return currentZone;
  }

  private toggleSelection({ Status: zoneId }: ZoneRecord) {
    this.isSelecting.set(true);
    const selectedZoneIds = this.selectedZoneIds();
    const isSelected = selectedZoneIds.includes(zoneId);
    this.selectedZoneIds.set(
      isSelected ? selectedZoneIds.filter(selectedId => selectedId !== zoneId) : [...selectedZoneIds, zoneId],
    );
  }
}
