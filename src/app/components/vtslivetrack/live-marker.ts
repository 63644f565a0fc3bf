import { type LiveRecord, positionOf } from '@app/services/live/live-record';
import { getLiveTrackIcon, outlineOf, statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';
import { MarkerAnimation } from './journey';
import { pollInterval } from './live-vehicle';
import type { RouteFinder } from './ways';

const id = 'livetrack';
/** Milliseconds from one picture of a moving marker to the next. The map is drawn anew for each. */
const pace = 30;
const isSame = (a: Position, b: Position) => a.lat === b.lat && a.lng === b.lng;

/** The marker of a vehicle on a map of its own, which it drives along the streets from report to report. */
export class LiveMarker {
  private readonly map: BoundMap;
  private readonly ways: RouteFinder;

  private journey: MarkerAnimation;
  private picture: string;
  /** The end of the way so far, and when the newest report came. */
  private end: Position;
  private reported = performance.now();
  private isReplaying = false;
  private isLeft = false;
  private timer?: ReturnType<typeof setTimeout>;
  /** Ways are driven in the order of the reports, however long it takes to find them. */
  private last: Promise<unknown> = Promise.resolve();

  constructor(map: BoundMap, ways: RouteFinder, vehicle: LiveRecord) {
    this.map = map;
    this.ways = ways;
    this.end = positionOf(vehicle);
    this.journey = new MarkerAnimation(this.end);
    this.picture = pictureOf(vehicle);
    map.addMarker(this.end, id, this.picture);
    map.setCenter(this.end);
    map.fitBounds(1);
  }

  moveMarkerTo(vehicle: LiveRecord) {
    const place = positionOf(vehicle);
    this.picture = pictureOf(vehicle);
    if (isSame(place, this.end)) return this.draw();
    if (this.isReplaying) this.jump(this.end);
    const now = performance.now();
    const within = vehicle.status === 'Idle' ? 0 : Math.min(pollInterval, now - this.reported);
    const way = this.ways.findRoute(this.end, place, vehicle.distTrav);
    this.reported = now;
    this.end = place;
    this.last = this.last.then(async () => this.drive(await way, within));
  }

  /** Shows where the vehicle came from, until it reports. */
  replay(way: Position[]) {
    this.jump(way[0]);
    this.isReplaying = true;
    this.drive(way.slice(1), 2000 * way.length);
  }

  destroy() {
    this.isLeft = true;
    clearTimeout(this.timer);
  }

  private jump(place: Position) {
    this.journey = new MarkerAnimation(place);
    this.isReplaying = false;
  }

  private drive(way: Position[], within: number) {
    this.journey.addPoints(way, performance.now(), within);
    this.draw();
  }

  private readonly draw = () => {
    clearTimeout(this.timer);
    if (this.isLeft) return;
    const way = this.journey.advance(performance.now());
    const { position } = this.journey;
    this.map.moveMarker(id, position.lng, position.lat, this.picture, '', way);
    this.map.keepInSight(position);
    if (!this.journey.isFinished) this.timer = setTimeout(this.draw, pace);
  };
}

const pictureOf = ({ status, icon }: LiveRecord) => getLiveTrackIcon(statusColor[status], outlineOf(icon));
