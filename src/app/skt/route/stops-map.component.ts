import { booleanAttribute, Component, effect, input, output, signal } from '@angular/core';
import { MapComponent } from '@app/blocks/map/map.component';
import { parsePosition } from '@app/components/map-search/parse-position';
import { getLiveTrackIcon, getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import type { ClusterMarker } from '@app/services/maps/auth-map.service';
import type { BoundMap } from '@app/services/maps/bound-map';
import { BusStop } from './trip';

/** Map with the stops of a trip. Stops without a position are left out. */
@Component({
  selector: 'app-stops-map',
  imports: [MapComponent],
  template: `<app-map cluster (ready)="map.set($event)" (markerClick)="press.emit($any($event.data))" />`,
  styles: `
    :host {
      display: flex;
      flex: none;
      height: min(36vh, 320px);
    }

    app-map {
      flex: 1;
    }
  `,
})
export class StopsMapComponent {
  readonly stops = input.required<readonly BusStop[]>();
  readonly current = input<BusStop>();
  /** Whether to add a second marker at each stop, which stays visible when the stops are grouped. */
  readonly pins = input(false, { transform: booleanAttribute });

  readonly press = output<BusStop>();

  protected readonly map = signal<BoundMap | undefined>(undefined);

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.draw(map);
    });
  }

  private draw(map: BoundMap) {
    const { latlng: chosen } = this.current() ?? {};
    const markers = this.stops().flatMap(stop => {
      const position = parsePosition(stop.latlng ?? '');
      return position ? [marker(stop, position, stop.latlng === chosen)] : [];
    });
    map.clearClusteringMarkers([1]);
    if (!markers.length) return;
    if (this.pins()) for (const { lat, lng } of markers) map.addMarker({ lat, lng }, 'livetrack', pin);
    map.addClusteringMarkers(markers, markers);
    map.fitBoundsForCluster();
  }
}

const pin = getLiveTrackIcon(statusColor['Running'], getVehicleOutline('GENERATOR'));

const marker = (stop: BusStop, { lat, lng }: { lat: number; lng: number }, isChosen: boolean) =>
  ({
    img: getLiveTrackIcon(statusColor[isChosen ? 'Stop' : 'Running'], getVehicleOutline('BUS')),
    plateNo: stop.stopName ?? '',
    status: 'stop',
    timeStamp: '',
    lat,
    lng,
    data: stop,
  }) satisfies ClusterMarker<BusStop>;
