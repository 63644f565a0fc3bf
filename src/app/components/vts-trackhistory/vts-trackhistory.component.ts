import { Component, computed, DestroyRef, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { MapComponent } from '@app/blocks/map/map.component';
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
import { projectedRadius, readBounds } from '@app/services/maps/geometry';
import { phoneLayout } from '@app/services/phone/device';
import { saveAndOpen } from '@app/services/phone/files';
import { Addresses } from '@app/services/server/addresses';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { drawMarkers, markerKinds } from './draw-track';
import { Playback } from './playback';
import { getStepInterval, pathOf, TimeRange, getTimeRange, readTrack, TrackPoint } from './track';
import {
  buildKmlRequest,
  buildTrackRequest,
  getSegmentRange,
  parseSegment,
  Segment,
  buildSegmentsRequest,
  buildZonesRequest,
} from './track-requests';

/** A row of a report that tells when a vehicle began and ended something. */
export interface ReportedRange {
  vin?: string;
  plateNo: string;
  begintime: string;
  /** Nothing as long as it goes on. */
  endtime?: string | null;
}

/** Its preferred zones are shown beneath every track. */
const demoCompany = 'halbrookdemo';

/** Where a vehicle went, and a car that drives there again. */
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

  /** The vehicle chosen in the grid. Without one it is that of the report, or the one chosen last. */
  readonly gridLiveChange = input<LiveRecord>();
  readonly report = input<ReportedRange>();

  private readonly vehicle = computed(() => this.gridLiveChange() ?? this.report() ?? this.selectedVehicle.record());
  private readonly vin = computed(() => {
    const vehicle = this.vehicle();
    return vehicle && this.fleet.vinOf(vehicle);
  });

  /** Phones show the whole range at once. */
  protected readonly isPhone = phoneLayout.matches;
  protected readonly choices = [
    ['today', 'Today'],
    ['yesterday', 'Yesterday'],
    ['1', 'Last hour'],
    ['6', 'Last 6 hours'],
    ['24', 'Last 24 hours'],
    ['72', 'Last 3 days'],
    ['other', 'Custom …'],
  ];
  protected readonly choice = linkedSignal<string>(() => (this.report()?.begintime ? 'other' : 'today'));
  /** What was last asked for. Another vehicle is asked for the same, up to now. */
  private readonly asked = linkedSignal<{ choice: string } | { from: Date; to?: Date }>(() => {
    const { begintime, endtime } = this.report() ?? {};
    if (!begintime) return { choice: 'today' };
    return { from: parseDateTime(begintime), to: endtime ? parseDateTime(endtime) : undefined };
  });
  private readonly range = computed((): TimeRange => {
    const [asked, now] = [this.asked(), this.fleet.now(this.vin())];
    return 'choice' in asked ? getTimeRange(asked.choice, now) : { from: asked.from, to: asked.to ?? now };
  });
  protected readonly from = computed(() => formatDateTime(this.range().from).slice(0, 16));
  protected readonly to = computed(() => formatDateTime(this.range().to).slice(0, 16));

  protected readonly segments = serverResource<Segment[]>(() => {
    const [vin, range] = [this.vin(), this.range()];
    if (!vin || this.isPhone) return undefined;
    return this.server
      .choices(buildSegmentsRequest(vin, range))
      .pipe(map(texts => texts && texts.map(text => parseSegment(vin, text))));
  }, []);
  protected readonly segment = linkedSignal<Segment | undefined>(() => this.segments.value()[0]);

  protected readonly track = serverResource<TrackPoint[] | undefined>(() => {
    const [vin, range, segment] = [this.vin(), this.range(), this.segment()];
    const request = this.isPhone
      ? vin && buildTrackRequest(vin, range)
      : segment && buildTrackRequest(segment.vin, getSegmentRange(segment, range));
    return request ? this.server.parsed(request, readTrack) : undefined;
  }, undefined);

  private readonly zones = serverResource<{ Latlng: string | null }[]>(() => {
    const vin = this.vin();
    const { companyId } = this.session.user();
    return vin && companyId === demoCompany ? this.server.list(buildZonesRequest(vin, companyId)) : undefined;
  }, []);

  protected readonly map = signal<BoundMap | undefined>(undefined);
  protected readonly playback = signal<Playback | undefined>(undefined);
  private interval = 1000;
  protected readonly moment = computed(() => this.playback()?.moment());

  protected readonly kinds = markerKinds;
  protected readonly colours = statusColor;
  protected readonly marked = signal<ReadonlySet<string>>(new Set(['Stop', 'Idle']));

  private readonly found = signal<{ of: unknown; address: string } | undefined>(undefined);
  protected readonly markerAddress = computed(() => {
    const found = this.found();
    return found && found.of === this.moment() ? found.address : undefined;
  });

  constructor() {
    effect(() => {
      const [map, points] = [this.map(), this.track.value()];
      if (map) untracked(() => this.draw(map, points));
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

  protected choose(choice: string) {
    this.choice.set(choice);
    if (choice !== 'other') this.asked.set({ choice });
  }

  /** The last minute counts whole. */
  protected ask(from: string, to: string) {
    if (from && to) this.asked.set({ from: parseDateTime(from), to: parseDateTime(`${to}:59`) });
  }

  protected play() {
    const playback = this.playback()!;
    if (playback.isPlaying()) playback.pause();
    else playback.play();
  }

  protected stop() {
    this.draw(this.map()!, this.track.value());
  }

  protected setSpeed(scale: number) {
    this.interval = getStepInterval(scale) ?? this.interval;
    this.playback()?.setInterval(this.interval);
  }

  /** Shows or hides the markers of a kind; a playback goes on. */
  protected mark(kind: string) {
    this.marked.update(marked => new Set(markerKinds.filter(each => marked.has(each) !== (each === kind))));
    const [map, points] = [this.map(), this.track.value()];
    if (!map || !points) return;
    map.clearLayers([1]);
    this.drawMarkers(map, points);
    this.playback()?.showMarker();
    map.fitBounds(pathOf(points));
  }

  protected async getAddress() {
    const moment = this.moment();
    if (!moment?.position) return;
    const { lat, lng } = moment.position;
    const address = (await this.progress.track(this.addresses.findAddress(lat, lng))) ?? '';
    // Here texts of up to five letters count as none.
    this.found.set({ of: moment, address: address.length > 5 ? address : '---' });
  }

  protected async kml() {
    const { plateNo } = this.vehicle()!;
    const { companyId, userId } = this.session.user();
    const request = buildKmlRequest(this.vin()!, plateNo, this.range(), companyId, userId);
    const text = await this.serverActions.withLoader(this.server.text(request));
    if (text === null) return this.dialogs.presentNoResponse();
    if (!/^\s*</.test(text)) return this.dialogs.presentToast('No data available');
    await saveAndOpen(new Blob([text], { type: 'text/plain' }), `${plateNo} ${this.from().slice(0, 10)}.kml`);
  }

  /** Without points it takes away what was there. */
  private draw(map: BoundMap, points?: TrackPoint[]) {
    this.playback()?.destroy();
    this.playback.set(undefined);
    this.clear(map);
    if (!points) return;
    const path = pathOf(points);
    if (!path.length) {
      void this.dialogs.presentAlert('Alert', 'No data available');
      return;
    }
    map.createLine(path);
    this.drawMarkers(map, points);
    map.fitBounds(2);
    this.playback.set(new Playback(map, points, this.interval, () => this.clear(map)));
  }

  private drawMarkers(map: BoundMap, points: TrackPoint[]) {
    const vehicle = this.gridLiveChange() ?? this.selectedVehicle.record();
    drawMarkers(map, points, this.marked(), this.models.label(vehicle?.model ?? '', 'Running'));
  }

  private clear(map: BoundMap) {
    map.clearLayers([1, 2]);
    this.drawGeoFence(map);
  }

  /** The commercial map takes metres. */
  private drawGeoFence(map: BoundMap) {
    const isCommercial = this.session.text('map') === 'GoogleMap';
    for (const { Latlng } of this.zones.value()) {
      const zone = readBounds(Latlng);
      if (!zone) continue;
      const { centre, radius } = zone;
      map.createCircle(centre, isCommercial ? radius : projectedRadius(centre.lat, radius), 'Preferred', true);
    }
  }
}
