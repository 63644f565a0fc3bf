import { Component, computed, DestroyRef, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { MapComponent } from '@app/blocks/map/map.component';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import { parseDateTime, formatDateTime, toIsoDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { OrDashPipe } from '@app/services/missing-values';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { DeviceModels } from '@app/services/live/device-models';
import { LiveFleet } from '@app/services/live/live-fleet';
import type { LiveRecord } from '@app/services/live/live-record';
import { statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import { toProjectedRadius, parseBounds } from '@app/services/maps/geometry';
import { phoneLayout } from '@app/services/phone/device';
import { saveAndOpen } from '@app/services/phone/files';
import { Addresses } from '@app/services/server/addresses';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { drawMarkers, markableStatuses } from './draw-track';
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

/** Vehicle and time range from a report row. */
export interface ReportedRange {
  vin?: string;
  plateNo: string;
  begintime: string;
  /** Missing if the trip hasn't ended yet. */
  endtime?: string | null;
}

/** We only show preferred zones on the track map for this company. */
const demoCompany = 'halbrookdemo';

/** Value of the "Custom …" option, which lets the user enter a time range. */
const customRange = 'other';

/** If the server sends fewer characters than this, they aren't an address. */
const minAddressLength = 6;
const noAddressText = '---';

/** Formats a date for the custom range fields, which have no seconds. */
const formatForField = (date: Date) => formatDateTime(date).slice(0, 'yyyy-MM-dd HH:mm'.length).replace(' ', 'T');

/** Parses the values of the custom range fields. Returns `undefined` if either of them is empty. */
function parseCustomRange(from: string, to: string): TimeRange | undefined {
  if (!from || !to) return undefined;
  const endOfLastMinute = `${to}:59`;
  return { from: parseDateTime(from), to: parseDateTime(endOfLastMinute) };
}

/** Shows a vehicle's track on a map and plays back its movements. */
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

  /** Vehicle selected in the grid. Without it, we show the vehicle from the `report`, or else the last selected one. */
  readonly gridLiveChange = input<LiveRecord>();
  readonly report = input<ReportedRange>();

  private readonly vehicle = computed(() => this.gridLiveChange() ?? this.report() ?? this.selectedVehicle.record());
  private readonly vin = computed(() => {
    const vehicle = this.vehicle();
    return vehicle && this.fleet.findVin(vehicle);
  });

  /** Phones show the track for the whole time range, desktops one segment at a time. */
  protected readonly isPhone = phoneLayout.matches;
  /** Time ranges to choose from. `getTimeRange` converts all of them to dates except the custom one. */
  protected readonly rangeOptions = [
    { value: 'today', label: 'Today' },
    { value: 'yesterday', label: 'Yesterday' },
    { value: '1', label: 'Last hour' },
    { value: '6', label: 'Last 6 hours' },
    { value: '24', label: 'Last 24 hours' },
    { value: '72', label: 'Last 3 days' },
    { value: customRange, label: 'Custom …' },
  ];
  protected readonly selectedOption = linkedSignal<string>(() => (this.report()?.begintime ? customRange : 'today'));
  protected readonly isCustomRange = computed(() => this.selectedOption() === customRange);
  /**
   * The time range to show: one of the `rangeOptions`, or custom times. Without `to`, the range ends now. We store the
   * option rather than its dates, so the dates can be recalculated for each vehicle.
   */
  private readonly requestedRange = linkedSignal<{ option: string } | { from: Date; to?: Date }>(() => {
    const { begintime, endtime } = this.report() ?? {};
    if (!begintime) return { option: 'today' };
    return { from: parseDateTime(begintime), to: endtime ? parseDateTime(endtime) : undefined };
  });
  private readonly range = computed((): TimeRange => {
    const requestedRange = this.requestedRange();
    const now = this.fleet.getVehicleTime(this.vin());
    if ('option' in requestedRange) return getTimeRange(requestedRange.option, now);
    return { from: requestedRange.from, to: requestedRange.to ?? now };
  });
  protected readonly fromValue = computed(() => formatForField(this.range().from));
  protected readonly toValue = computed(() => formatForField(this.range().to));

  /** The parts of the range in which the vehicle was driven. Not loaded on phones. */
  protected readonly segments = serverResource<Segment[]>(() => {
    const vin = this.vin();
    const range = this.range();
    if (!vin || this.isPhone) return undefined;
    return this.server
      .loadChoices(buildSegmentsRequest(vin, range))
      .pipe(map(segmentTexts => segmentTexts && segmentTexts.map(text => parseSegment(vin, text))));
  }, []);
  protected readonly selectedSegment = linkedSignal<Segment | undefined>(() => this.segments.value()[0]);

  protected readonly track = serverResource<TrackPoint[] | undefined>(() => {
    const request = this.isPhone ? this.buildRangeRequest() : this.buildSegmentRequest();
    return request && this.server.loadParsed(request, parseTrack);
  }, undefined);

  /** Only loaded for the demo company. */
  private readonly preferredZones = serverResource<{ Latlng: string | null }[]>(() => {
    const vin = this.vin();
    const { companyId } = this.session.user();
    return vin && companyId === demoCompany ? this.server.loadList(buildZonesRequest(vin, companyId)) : undefined;
  }, []);

  protected readonly map = signal<BoundMap | undefined>(undefined);
  protected readonly playback = signal<Playback | undefined>(undefined);
  /** Delay between playback steps, in milliseconds. */
  private stepInterval = 1000;
  protected readonly currentReading = computed(() => this.playback()?.currentReading());

  protected readonly markableStatuses = markableStatuses;
  protected readonly statusColor = statusColor;
  /** Points with one of these statuses get a marker on the map. */
  protected readonly markedStatuses = signal<ReadonlySet<string>>(new Set(['Stop', 'Idle']));

  /** The last address the user looked up, and the playback reading it belongs to. */
  private readonly loadedAddress = signal<{ reading: unknown; address: string } | undefined>(undefined);
  /** Address of the car's current position. `undefined` unless the user has looked it up. */
  protected readonly markerAddress = computed(() => {
    const loadedAddress = this.loadedAddress();
    const isUpToDate = loadedAddress?.reading === this.currentReading();
    return isUpToDate ? loadedAddress?.address : undefined;
  });

  constructor() {
    effect(() => {
      const map = this.map();
      const points = this.track.value();
      if (map) untracked(() => this.drawTrack(map, points));
    });
    effect(() => {
      if (!this.preferredZones.value().length) return;
      const map = untracked(this.map);
      if (map) untracked(() => this.drawGeoFence(map));
    });
    effect(() => {
      const hasNoSegments = this.segments.loaded() && !this.segments.value().length;
      if (hasNoSegments) void this.dialogs.presentAlert('Record not found', 'There is no record found in this vehicle');
    });
    inject(DestroyRef).onDestroy(() => this.playback()?.destroy());
  }

  protected selectRange(option: string) {
    this.selectedOption.set(option);
    // For a custom range, wait until the user submits the times.
    if (option !== customRange) this.requestedRange.set({ option });
  }

  protected loadCustomRange(from: string, to: string) {
    const range = parseCustomRange(from, to);
    if (range) this.requestedRange.set(range);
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
    this.stepInterval = getStepInterval(sliderValue) ?? this.stepInterval;
    this.playback()?.setStepInterval(this.stepInterval);
  }

  /** Shows or hides the markers for a status, without interrupting the playback. */
  protected toggleMarkers(status: string) {
    const markedStatuses = new Set(this.markedStatuses());
    if (markedStatuses.has(status)) markedStatuses.delete(status);
    else markedStatuses.add(status);
    this.markedStatuses.set(markedStatuses);

    const map = this.map();
    const points = this.track.value();
    if (!map || !points) return;
    map.clearLayers([markerLayer]);
    this.drawMarkers(map, points);
    this.playback()?.showCar();
    map.fitBounds(toPath(points));
  }

  protected async getAddress() {
    const reading = this.currentReading();
    if (!reading?.position) return;
    const { lat, lng } = reading.position;
    const text = (await this.progress.track(this.addresses.findAddress(lat, lng))) ?? '';
    const isAddress = text.length >= minAddressLength;
    this.loadedAddress.set({ reading, address: isAddress ? text : noAddressText });
  }

  /** Downloads the track for the whole range. `from` and `to` are the values of the custom range fields. */
  protected async downloadKml(from: string, to: string) {
    // The user may have entered a custom range without pressing "Show". If not, keep the seconds of the current range,
    // which the fields leave out.
    const hasEditedRange = from !== this.fromValue() || to !== this.toValue();
    const enteredRange = this.isCustomRange() && hasEditedRange ? parseCustomRange(from, to) : undefined;
    const range = enteredRange ?? this.range();
    const { plateNo } = this.vehicle()!;
    const request = buildKmlRequest(this.vin()!, plateNo, range, this.session.user());
    const text = await this.serverActions.withLoader(this.server.loadText(request));
    if (text === null) return this.dialogs.presentNoResponse();
    const isXml = /^\s*</.test(text);
    if (!isXml) return this.dialogs.presentToast('No data available');
    await saveAndOpen(new Blob([text], { type: 'text/plain' }), `${plateNo} ${toIsoDate(range.from)}.kml`);
  }

  /**
   * Replaces the track on the map. Until a track has loaded, `points` is `undefined` and we only remove the old one.
   */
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
    this.playback.set(new Playback(map, points, this.stepInterval, () => this.clearMap(map)));
  }

  private buildRangeRequest() {
    const vin = this.vin();
    return vin ? buildTrackRequest(vin, this.range()) : undefined;
  }

  private buildSegmentRequest() {
    const segment = this.selectedSegment();
    return segment && buildTrackRequest(segment.vin, getSegmentRange(segment, this.range()));
  }

  private drawMarkers(map: BoundMap, points: TrackPoint[]) {
    const vehicle = this.gridLiveChange() ?? this.selectedVehicle.record();
    const labelForRunning = this.models.getStatusLabel(vehicle?.model ?? '', 'Running');
    drawMarkers(map, points, this.markedStatuses(), labelForRunning);
  }

  /** Clears the map, then draws the preferred zones again. */
  private clearMap(map: BoundMap) {
    map.clearLayers([markerLayer, drawingLayer]);
    this.drawGeoFence(map);
  }

  private drawGeoFence(map: BoundMap) {
    const isCommercialMap = this.session.getText('map') === 'GoogleMap';
    for (const { Latlng } of this.preferredZones.value()) {
      const zone = parseBounds(Latlng);
      if (!zone) continue;
      const { centre, radius } = zone;
      // The commercial map takes the radius in metres, the tile map in units of its projection.
      const radiusInMapUnits = isCommercialMap ? radius : toProjectedRadius(centre.lat, radius);
      const isDisplayOnly = true;
      map.createCircle(centre, radiusInMapUnits, 'Preferred', isDisplayOnly);
    }
  }
}
