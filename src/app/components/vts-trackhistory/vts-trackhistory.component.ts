import { Component, computed, DestroyRef, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { MapComponent } from '@app/blocks/map/map.component';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import { parseDateTime, formatDateTime } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { OrDashPipe } from '@app/services/missing-values';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { DeviceModels } from '@app/services/live/device-models';
import { LiveFleet } from '@app/services/live/live-fleet';
import type { LiveRecord } from '@app/services/live/live-record';
import { statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import { projectedRadius, parseBounds } from '@app/services/maps/geometry';
import { phoneLayout } from '@app/services/phone/device';
import { saveAndOpen } from '@app/services/phone/files';
import { Addresses } from '@app/services/server/addresses';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { drawMarkers, markerKinds } from './draw-track';
import { Playback } from './playback';
import { getStepInterval, toPath, TimeRange, getTimeRange, parseTrack, TrackPoint } from './track';
import {
  buildKmlRequest,
  buildTrackRequest,
  getSegmentRange,
  parseSegment,
  Segment,
  buildSegmentsRequest,
  buildZonesRequest,
} from './track-requests';

/** Vehicle and times of a report's row. */
export interface ReportedRange {
  vin?: string;
  plateNo: string;
  begintime: string;
  /** Missing if the event has not ended yet. */
  endtime?: string | null;
}

/** Company whose preferred zones are drawn below every track. */
const demoCompany = 'halbrookdemo';

/** Track of a vehicle on a map, with a playback of its movements. */
@Component({
  selector: 'app-vts-trackhistory',
  imports: [ResourceStatusComponent, IonButton, IonIcon, MapComponent, OrDashPipe],
  templateUrl: './vts-trackhistory.component.html',
  styleUrl: './vts-trackhistory.component.css',
})
export class VtsTrackhistoryComponent {
  private readonly addresses = inject(Addresses);
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly models = inject(DeviceModels);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);

  /**
   * Vehicle that is selected in the grid. Without it, the vehicle of the `report` or the last selected one is shown.
   */
  readonly gridLiveChange = input<LiveRecord>();
  readonly report = input<ReportedRange>();

  private readonly vehicle = computed(() => this.gridLiveChange() ?? this.report() ?? this.selectedVehicle.record());
  private readonly vin = computed(() => {
    const vehicle = this.vehicle();
    return vehicle && this.fleet.findVin(vehicle);
  });

  /** Phones show the track of the whole range, desktops that of one segment. */
  protected readonly isPhone = phoneLayout.matches;
  protected readonly timeChoices = [
    ['today', 'Today'],
    ['yesterday', 'Yesterday'],
    ['1', 'Last hour'],
    ['6', 'Last 6 hours'],
    ['24', 'Last 24 hours'],
    ['72', 'Last 3 days'],
    ['other', 'Custom …'],
  ];
  protected readonly selectedTime = linkedSignal<string>(() => (this.report()?.begintime ? 'other' : 'today'));
  /**
   * The last range that was loaded: one of the `timeChoices`, or custom times. Choices are stored by name, and an open
   * end as `undefined`, so that they end now again for another vehicle.
   */
  private readonly loadedTime = linkedSignal<{ choice: string } | { from: Date; to?: Date }>(() => {
    const { begintime, endtime } = this.report() ?? {};
    if (!begintime) return { choice: 'today' };
    return { from: parseDateTime(begintime), to: endtime ? parseDateTime(endtime) : undefined };
  });
  private readonly range = computed((): TimeRange => {
    const [time, now] = [this.loadedTime(), this.fleet.getVehicleTime(this.vin())];
    return 'choice' in time ? getTimeRange(time.choice, now) : { from: time.from, to: time.to ?? now };
  });
  protected readonly from = computed(() => formatDateTime(this.range().from).slice(0, 16));
  protected readonly to = computed(() => formatDateTime(this.range().to).slice(0, 16));

  protected readonly segments = serverResource<Segment[]>(() => {
    const [vin, range] = [this.vin(), this.range()];
    if (!vin || this.isPhone) return undefined;
    return this.server
      .loadChoices(buildSegmentsRequest(vin, range))
      .pipe(map(segments => segments && segments.map(text => parseSegment(vin, text))));
  }, []);
  protected readonly segment = linkedSignal<Segment | undefined>(() => this.segments.value()[0]);

  protected readonly track = serverResource<TrackPoint[] | undefined>(() => {
    const [vin, range, segment] = [this.vin(), this.range(), this.segment()];
    const request = this.isPhone
      ? vin && buildTrackRequest(vin, range)
      : segment && buildTrackRequest(segment.vin, getSegmentRange(segment, range));
    return request ? this.server.loadParsed(request, parseTrack) : undefined;
  }, undefined);

  /** Preferred zones, for the demo company only. */
  private readonly zones = serverResource<{ Latlng: string | null }[]>(() => {
    const vin = this.vin();
    const { companyId } = this.session.user();
    return vin && companyId === demoCompany ? this.server.loadList(buildZonesRequest(vin, companyId)) : undefined;
  }, []);

  protected readonly map = signal<BoundMap | undefined>(undefined);
  protected readonly playback = signal<Playback | undefined>(undefined);
  /** Milliseconds between two steps of the playback. */
  private interval = 1000;
  protected readonly moment = computed(() => this.playback()?.moment());

  protected readonly markerKinds = markerKinds;
  protected readonly statusColor = statusColor;
  protected readonly visibleMarkers = signal<ReadonlySet<string>>(new Set(['Stop', 'Idle']));

  private readonly loadedAddress = signal<{ moment: unknown; address: string } | undefined>(undefined);
  /** Address at the current moment of the playback, if the user has loaded it. */
  protected readonly markerAddress = computed(() => {
    const loadedAddress = this.loadedAddress();
    return loadedAddress && loadedAddress.moment === this.moment() ? loadedAddress.address : undefined;
  });

  constructor() {
    effect(() => {
      const [map, points] = [this.map(), this.track.value()];
      if (map) untracked(() => this.drawTrack(map, points));
    });
    effect(() => {
      if (!this.zones.value().length) return;
      const map = untracked(this.map);
      if (map) untracked(() => this.drawGeoFence(map));
    });
    effect(() => {
      if (this.segments.loaded() && !this.segments.value().length)
        void this.dialogs.presentAlert('Record not found', 'There is no record found in this vehicle');
    });
    inject(DestroyRef).onDestroy(() => this.playback()?.destroy());
  }

  protected selectTime(choice: string) {
    this.selectedTime.set(choice);
    // Custom times are loaded when the user submits them.
    if (choice !== 'other') this.loadedTime.set({ choice });
  }

  protected loadCustomRange(from: string, to: string) {
    if (!from || !to) return;
    // The fields have no seconds. Include the whole last minute.
    this.loadedTime.set({ from: parseDateTime(from), to: parseDateTime(`${to}:59`) });
  }

  protected togglePlayback() {
    const playback = this.playback()!;
    if (playback.isPlaying()) playback.pause();
    else playback.play();
  }

  protected resetPlayback() {
    this.drawTrack(this.map()!, this.track.value());
  }

  protected setSpeed(sliderValue: number) {
    this.interval = getStepInterval(sliderValue) ?? this.interval;
    this.playback()?.setInterval(this.interval);
  }

  /** Shows or hides the markers for a status, without interrupting the playback. */
  protected toggleMarkers(kind: string) {
    const visibleMarkers = new Set(this.visibleMarkers());
    const wasVisible = visibleMarkers.delete(kind);
    if (!wasVisible) visibleMarkers.add(kind);
    this.visibleMarkers.set(visibleMarkers);
    const [map, points] = [this.map(), this.track.value()];
    if (!map || !points) return;
    map.clearLayers([markerLayer]);
    this.drawMarkers(map, points);
    this.playback()?.showMarker();
    map.fitBounds(toPath(points));
  }

  protected async getAddress() {
    const moment = this.moment();
    if (!moment?.position) return;
    const { lat, lng } = moment.position;
    const address = (await this.progress.track(this.addresses.findAddress(lat, lng))) ?? '';
    // Texts of up to five characters are not addresses.
    this.loadedAddress.set({ moment, address: address.length > 5 ? address : '---' });
  }

  protected async downloadKml() {
    const { plateNo } = this.vehicle()!;
    const { companyId, userId } = this.session.user();
    const request = buildKmlRequest(this.vin()!, plateNo, this.range(), companyId, userId);
    const text = await this.serverActions.withLoader(this.server.loadText(request));
    if (text === null) return this.dialogs.presentNoResponse();
    const isXml = /^\s*</.test(text);
    if (!isXml) return this.dialogs.presentToast('No data available');
    await saveAndOpen(new Blob([text], { type: 'text/plain' }), `${plateNo} ${this.from().slice(0, 10)}.kml`);
  }

  /** Replaces the track on the map. Without `points`, the map stays empty. */
  private drawTrack(map: BoundMap, points?: TrackPoint[]) {
    this.playback()?.destroy();
    this.playback.set(undefined);
    this.clearMap(map);
    if (!points) return;
    const path = toPath(points);
    if (!path.length) {
      void this.dialogs.presentAlert('Alert', 'No data available');
      return;
    }
    map.createLine(path);
    this.drawMarkers(map, points);
    map.fitBounds(drawingLayer);
    this.playback.set(new Playback(map, points, this.interval, () => this.clearMap(map)));
  }

  private drawMarkers(map: BoundMap, points: TrackPoint[]) {
    const vehicle = this.gridLiveChange() ?? this.selectedVehicle.record();
    const runningLabel = this.models.label(vehicle?.model ?? '', 'Running');
    drawMarkers(map, points, this.visibleMarkers(), runningLabel);
  }

  /** Removes everything except the zones. */
  private clearMap(map: BoundMap) {
    map.clearLayers([markerLayer, drawingLayer]);
    this.drawGeoFence(map);
  }

  private drawGeoFence(map: BoundMap) {
    const isCommercialMap = this.session.getText('map') === 'GoogleMap';
    for (const { Latlng } of this.zones.value()) {
      const zone = parseBounds(Latlng);
      if (!zone) continue;
      const { centre, radius } = zone;
      // The commercial map expects metres, the tile map units of its projection.
      const mapRadius = isCommercialMap ? radius : projectedRadius(centre.lat, radius);
      map.createCircle(centre, mapRadius, 'Preferred', true);
    }
  }
}
