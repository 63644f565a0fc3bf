import { Component, computed, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { from } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { MapComponent } from '@app/blocks/map/map.component';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { toPath, parseTrack } from '@app/components/vts-trackhistory/track';
import { VehicleFactsComponent } from '@app/components/vehicle-card/vehicle-facts.component';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import { Dialogs } from '@app/services/dialogs';
import { parseDateTime, formatTime, toIsoDate, toSortableDate } from '@app/services/dates';
import { OrDashPipe } from '@app/services/missing-values';
import { serverResource, keepValueWhileLoading } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { DeviceModels } from '@app/services/live/device-models';
import { normalizeInPlace, isSamePosition, LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, type LiveRecord } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { phoneLayout } from '@app/services/phone/device';
import { Addresses } from '@app/services/server/addresses';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import type { SharedVehicle } from '@app/services/session/login-response';
import { LiveMarker } from './live-marker';
import { followVehicle } from './follow-vehicle';
import { getDeviceIcons, getInputIcons } from './status-icons';
import { RouteFinder } from './route-finder';

/** Shows the live position and readings of one vehicle: the one passed as an input, or else the selected one. */
@Component({
  selector: 'app-vtslivetrack',
  imports: [GridCardWebsiteComponent, MapComponent, OrDashPipe, VehicleFactsComponent],
  templateUrl: './vtslivetrack.component.html',
  styleUrl: './vtslivetrack.component.css',
  host: { '[class.map-first]': 'isMapFirst' },
})
export class VtslivetrackComponent {
  private readonly addresses = inject(Addresses);
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly models = inject(DeviceModels);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly routeFinder = inject(RouteFinder);

  /** Set by parent components that already show the vehicle's card, so we don't repeat the card here. */
  readonly gridLiveChange = input<LiveRecord>();

  /** Vehicle from a shared trip. */
  readonly shared = input<SharedVehicle>();

  /** Vehicle that was selected when this component was created. */
  private readonly selectedVehicle = inject(SelectedVehicle).record();
  protected readonly tracking = followVehicle(
    computed(() => {
      const sharedVehicle = this.shared();
      if (sharedVehicle) return normalizeInPlace({ ...sharedVehicle });
      return this.gridLiveChange() ?? this.selectedVehicle;
    }),
    computed(() => this.shared()?.userName),
  );
  /** VIN of the vehicle, or `undefined` until its position is known. */
  protected readonly locatedVin = computed(() => {
    const vehicle = this.tracking.record();
    return vehicle && hasPosition(vehicle) ? vehicle.vin : undefined;
  });

  protected readonly map = signal<BoundMap | undefined>(undefined);
  private readonly marker = signal<LiveMarker | undefined>(undefined);
  protected readonly isPhone = phoneLayout.matches;
  protected readonly toSortableDate = toSortableDate;
  /** Whether to show the map above the vehicle's card. We do this for parents, who look for the bus first. */
  protected readonly isMapFirst = isParentsEdition();

  /** The vehicle's first record at its current position. To save requests, we only look up the address for this one. */
  private readonly firstRecordAtPosition = linkedSignal<LiveRecord | undefined, LiveRecord | undefined>({
    source: this.tracking.record,
    computation: (record, previous) => {
      const previousRecord = previous?.value;
      const hasNotMoved = record && previousRecord?.vin === record.vin && isSamePosition(record, previousRecord);
      return hasNotMoved ? previousRecord : record;
    },
  });
  private readonly loadedAddress = serverResource(() => {
    const vehicle = this.firstRecordAtPosition();
    return vehicle && hasPosition(vehicle) ? from(this.findAddress(vehicle)) : undefined;
  }, undefined);
  private readonly lastAddress = keepValueWhileLoading(this.loadedAddress);
  /** The last address that we found for the vehicle, even if we're already looking up the next one. */
  protected readonly address = computed(() => {
    const lastAddress = this.lastAddress();
    return lastAddress?.vin === this.tracking.record()?.vin ? lastAddress?.address : undefined;
  });

  /** The vehicle's current record, with the fields that its card needs. */
  protected readonly vehicle = computed((): LiveRecord | undefined => {
    const vehicle = this.tracking.record();
    return vehicle && { ...vehicle, type: 'liveTracking', location: this.address() || vehicle.location };
  });
  protected readonly status = computed(() => {
    const { model, status } = this.vehicle()!;
    return this.models.getStatusLabel(model, status).replaceAll('_', ' ');
  });
  protected readonly statusIcons = computed(() => {
    const vehicle = this.vehicle()!;
    const deviceIcons = getDeviceIcons(vehicle);
    if (!showsInputs()) return deviceIcons;
    const inputsByVin = this.shared()?.staticIODatas ?? this.session.getData('staticIOData');
    return [...deviceIcons, ...getInputIcons(vehicle, inputsByVin?.[vehicle.vin])];
  });

  constructor() {
    effect(onCleanup => {
      const map = this.map();
      map?.clearLayers([markerLayer, drawingLayer]);
      if (!map || !this.locatedVin()) return;
      const marker = new LiveMarker(map, this.routeFinder, untracked(this.tracking.record)!);
      this.marker.set(marker);
      onCleanup(() => marker.destroy());
    });
    effect(() => {
      const vehicle = this.tracking.record();
      if (vehicle && hasPosition(vehicle)) this.marker()?.moveMarkerTo(vehicle);
    });
  }

  /** Replays the minute before the last report, while the user waits for the next one. */
  protected async trackHistory() {
    const { vin, timeStamp } = this.vehicle()!;
    const path = await this.loadLastMinute(vin, parseDateTime(timeStamp));
    // While the path was loading, the vehicle may have reported, or the user may have switched to another vehicle.
    const isStillWaiting = !this.tracking.isLive() && this.locatedVin() === vin;
    if (path && isStillWaiting) this.marker()?.replay(path);
  }

  /**
   * Loads the vehicle's path for the minute before `end`. If there is none, shows a message and returns `undefined`.
   */
  private async loadLastMinute(vin: string, end: Date) {
    const oneMinuteEarlier = end.getTime() - 60_000;
    // A request can only cover a single day, so don't go back past midnight.
    const startOfDay = new Date(end).setHours(0, 0, 0, 0);
    const start = new Date(Math.max(oneMinuteEarlier, startOfDay));
    const request = get('/device/trackhistory', {
      vehicleNo: vin,
      fromDate: toIsoDate(start),
      fromtime: formatTime(start),
      totime: formatTime(end),
    });
    const points = await this.serverActions.withLoader(this.server.loadParsed(request, parseTrack));
    if (!points) {
      await this.dialogs.presentNoResponse();
      return undefined;
    }
    const path = toPath(points);
    if (path.length) return path;
    await this.dialogs.presentToast('No data available');
    return undefined;
  }

  private async findAddress(vehicle: LiveRecord) {
    const address = await this.addresses.findAddressOrCoordinates(vehicle.latitude, vehicle.longitude);
    if (!address) return null;
    this.fleet.setAddress(vehicle, address);
    return { vin: vehicle.vin, address };
  }
}

/** Only the parents' app has a live socket for a single vehicle. */
const isParentsEdition = () => edition().liveSocket === 'followed';

/**
 * Whether to show the sensors wired to the device's inputs. Parents don't see them if they open the site for shared
 * links over plain HTTP.
 */
function showsInputs() {
  const unencryptedSite = environment.host.sharedLink.replace(/^https:/, 'http:');
  const isOnUnencryptedSite = location.origin === unencryptedSite;
  return !(isParentsEdition() && isOnUnencryptedSite);
}
