import { booleanAttribute, Component, effect, input, output, signal } from '@angular/core';
import { MapComponent } from '@app/blocks/map/map.component';
import { parsePosition } from '@app/components/map-search/parse-position';
import { getLiveTrackIcon, getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import type { ClusterMarker } from '@app/services/maps/auth-map.service';
import type { BoundMap } from '@app/services/maps/bound-map';
import { markerLayer } from '@app/services/maps/map-layers';
import type { Position } from '@app/services/phone/position';
import { BusStop } from './trip';

/** Shows a trip's stops on a map. Skips stops without a position. */
@Component({
  selector: 'app-stops-map',
  imports: [MapComponent],
  template: `<app-map cluster (ready)="map.set($event)" (markerClick)="stopClick.emit($any($event.data))" />`,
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
  /** The stop to highlight in a different colour. */
  readonly selectedStop = input<BusStop>();
  /** Whether to also mark each stop with a pin, which stays visible when nearby stops are grouped. */
  readonly showPins = input(false, { transform: booleanAttribute });

  readonly stopClick = output<BusStop>();

  protected readonly map = signal<BoundMap | undefined>(undefined);

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.drawStops(map);
    });
  }

  private drawStops(map: BoundMap) {
    const markers = this.createMarkers();
    const positions = markers.map(({ lat, lng }) => ({ lat, lng }));

    map.clearClusteringMarkers([markerLayer]);
    map.removeMarkersById(pinId);
    if (!markers.length) return;
    if (this.showPins()) {
      for (const position of positions) map.addMarker(position, pinId, pinIcon);
    }
    map.addClusteringMarkers(positions, markers);
    map.fitBoundsForCluster();
  }

  private createMarkers() {
    const selectedStop = this.selectedStop();
    const markers: ClusterMarker<BusStop>[] = [];
    for (const stop of this.stops()) {
      const position = parsePosition(stop.latlng ?? '');
      if (!position) continue;
      const isSelected = stop.latlng === selectedStop?.latlng;
      markers.push(toMarker(stop, position, isSelected ? selectedStopIcon : stopIcon));
    }
    return markers;
  }
}

/** Shared by all pins. The tile map doesn't recentre when we add a marker with this ID. */
const pinId = 'livetrack';

const green = statusColor['Running'];
const red = statusColor['Stop'];
const stopIcon = getLiveTrackIcon(green, getVehicleOutline('BUS'));
const selectedStopIcon = getLiveTrackIcon(red, getVehicleOutline('BUS'));
const pinIcon = getLiveTrackIcon(green, getVehicleOutline('GENERATOR'));

/** Creates a stop's marker. The map labels markers with `plateNo`, so that's where the stop's name goes. */
const toMarker = (stop: BusStop, position: Position, icon: string): ClusterMarker<BusStop> => ({
  img: icon,
  plateNo: stop.stopName ?? '',
  status: 'stop',
  timeStamp: '',
  ...position,
  data: stop,
});
