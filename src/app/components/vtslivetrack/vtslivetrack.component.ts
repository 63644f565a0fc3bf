import { Component, computed, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { from } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { MapComponent } from '@app/blocks/map/map.component';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { pathOf, readTrack } from '@app/components/vts-trackhistory/track';
import { VehicleFactsComponent } from '@app/components/vehicle-card/vehicle-facts.component';
import { Dialogs } from '@app/services/dialogs';
import { parseDateTime, formatDateTime, toSortableDate } from '@app/services/dates';
import { OrDashPipe } from '@app/services/missing-values';
import { serverResource, keepValueWhileLoading } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { DeviceModels } from '@app/services/live/device-models';
import { normalizeRecord, isSamePosition, LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, type LiveRecord } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { phoneLayout } from '@app/services/phone/device';
import { Addresses } from '@app/services/server/addresses';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import type { SharedVehicle } from '@app/services/session/login-response';
import { LiveMarker } from './live-marker';
import { followVehicle } from './live-vehicle';
import { getDeviceIcons, getInputIcons } from './signs';
import { RouteFinder } from './ways';

/** Follows one vehicle on a map, where it shows its content too: the one it is handed, or the one chosen before. */
@Component({
  selector: 'app-vtslivetrack',
  imports: [GridCardWebsiteComponent, MapComponent, OrDashPipe, VehicleFactsComponent],
  templateUrl: './vtslivetrack.component.html',
  styleUrl: './vtslivetrack.component.css',
  host: { '[class.map-first]': 'isFollowed' },
})
export class VtslivetrackComponent {
  private readonly addresses = inject(Addresses);
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly models = inject(DeviceModels);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly ways = inject(RouteFinder);

  /** From a screen that has a card of the vehicle itself. */
  readonly gridLiveChange = input<LiveRecord>();

  /** Of a shared trip. */
  readonly shared = input<SharedVehicle>();

  private readonly opened = inject(SelectedVehicle).record();
  protected readonly told = followVehicle(
    computed(() => {
      const shared = this.shared();
      return shared ? normalizeRecord({ ...shared }) : (this.gridLiveChange() ?? this.opened);
    }),
    computed(() => this.shared()?.userName),
  );
  /** Of a vehicle that can be shown. */
  protected readonly placedVin = computed(() => {
    const vehicle = this.told.record();
    return vehicle && hasPosition(vehicle) ? vehicle.vin : undefined;
  });

  protected readonly map = signal<BoundMap | undefined>(undefined);
  private readonly marker = signal<LiveMarker | undefined>(undefined);
  protected readonly isPhone = phoneLayout.matches;
  protected readonly yearFirst = toSortableDate;
  /** Parents look for the bus, and only then for what its device tells. */
  protected readonly isFollowed = edition().liveSocket === 'followed';

  /** Where the vehicle was when its address was last asked for. */
  private readonly place = linkedSignal<LiveRecord | undefined, LiveRecord | undefined>({
    source: this.told.record,
    computation: (now, before) =>
      now && before?.value?.vin === now.vin && isSamePosition(now, before.value) ? before.value : now,
  });
  private readonly addressThere = serverResource(() => {
    const vehicle = this.place();
    return vehicle && hasPosition(vehicle) ? from(this.findAddress(vehicle)) : undefined;
  }, '');
  protected readonly address = keepValueWhileLoading(this.addressThere);

  /** As the vehicle's card shows it. */
  protected readonly vehicle = computed((): LiveRecord | undefined => {
    const vehicle = this.told.record();
    return vehicle && { ...vehicle, type: 'liveTracking', location: this.address() || vehicle.location };
  });
  protected readonly status = computed(() => {
    const { model, status } = this.vehicle()!;
    return this.models.label(model, status).replaceAll('_', ' ');
  });
  protected readonly signs = computed(() => {
    const vehicle = this.vehicle()!;
    const inputs = (this.shared()?.staticIODatas ?? this.session.data('staticIOData'))?.[vehicle.vin];
    return [...getDeviceIcons(vehicle), ...(hasInputs() ? getInputIcons(vehicle, inputs) : [])];
  });

  constructor() {
    effect(stop => {
      const map = this.map();
      map?.clearLayers([1, 2]);
      if (!map || !this.placedVin()) return;
      const marker = new LiveMarker(map, this.ways, untracked(this.told.record)!);
      this.marker.set(marker);
      stop(() => marker.destroy());
    });
    effect(() => {
      const vehicle = this.told.record();
      if (vehicle && hasPosition(vehicle)) this.marker()?.moveMarkerTo(vehicle);
    });
  }

  /** Until the vehicle reports, the minute before its last report tells where it came from. */
  protected async trackHistory() {
    const { vin, timeStamp } = this.vehicle()!;
    const end = parseDateTime(timeStamp);
    // The request names one day only.
    const start = Math.max(new Date(end).setHours(0, 0, 0, 0), end.getTime() - 60_000);
    const [fromDate, fromtime] = formatDateTime(new Date(start)).split(' ');
    const request = get('/device/trackhistory', {
      vehicleNo: vin,
      fromDate,
      fromtime,
      totime: formatDateTime(end).split(' ')[1],
    });
    const points = await this.serverActions.withLoader(this.server.parsed(request, readTrack));
    if (!points) return this.dialogs.presentNoResponse();
    const way = pathOf(points);
    if (!way.length) return this.dialogs.presentToast('No data available');
    if (!this.told.isLive() && this.placedVin() === vin) this.marker()?.replay(way);
  }

  private async findAddress(vehicle: LiveRecord) {
    const address = await this.addresses.addressOrCoordinates(vehicle.latitude, vehicle.longitude);
    if (address) this.fleet.setAddress(vehicle, address);
    return address ?? null;
  }
}

/** The public page of the parents' app, opened without encryption, has nothing of the inputs. */
const hasInputs = () =>
  edition().liveSocket === 'fleet' || location.origin !== environment.host.sharedLink.replace(/^https:/, 'http:');
