import { markerLayer } from '@app/services/maps/map-layers';
import { type LiveRecord, getPosition } from '@app/services/live/live-record';
import { getLiveTrackIcon, getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';
import { MarkerAnimation } from './marker-animation';
import { pollInterval } from './follow-vehicle';
import type { RouteFinder } from './route-finder';

const markerId = 'livetrack';
/** Milliseconds between two frames of the animation. The rate is low, because each frame draws the whole map again. */
const frameInterval = 30;
const isSame = (a: Position, b: Position) => a.lat === b.lat && a.lng === b.lng;

/** Marker of a vehicle that moves along the streets from report to report. */
export class LiveMarker {
  private readonly map: BoundMap;
  private readonly routeFinder: RouteFinder;

  private animation: MarkerAnimation;
  private picture: string;
  /** Last reported position of the vehicle, and when it was reported. */
  private reportedPosition: Position;
  private reportedAt = performance.now();
  private isReplaying = false;
  private isDestroyed = false;
  private timer?: ReturnType<typeof setTimeout>;
  /**
   * Settles when the routes of all reports have been added to the animation. Keeps them in the order of the reports.
   */
  private pendingMoves: Promise<unknown> = Promise.resolve();

  constructor(map: BoundMap, routeFinder: RouteFinder, vehicle: LiveRecord) {
    this.map = map;
    this.routeFinder = routeFinder;
    this.reportedPosition = getPosition(vehicle);
    this.animation = new MarkerAnimation(this.reportedPosition);
    this.picture = getPicture(vehicle);
    map.addMarker(this.reportedPosition, markerId, this.picture);
    map.setCenter(this.reportedPosition);
    map.fitBounds(markerLayer);
  }

  /** Moves the marker to the position that the vehicle has reported. */
  moveMarkerTo(vehicle: LiveRecord) {
    const position = getPosition(vehicle);
    this.picture = getPicture(vehicle);
    if (isSame(position, this.reportedPosition)) return this.drawFrame();
    if (this.isReplaying) this.jumpTo(this.reportedPosition);
    const now = performance.now();
    // Arrive before the next report is due: it will take about as long as this one. Idle vehicles are there already.
    const maxDuration = vehicle.status === 'Idle' ? 0 : Math.min(pollInterval, now - this.reportedAt);
    const pendingRoute = this.routeFinder.findRoute(this.reportedPosition, position, vehicle.distTrav);
    this.reportedAt = now;
    this.reportedPosition = position;
    this.pendingMoves = this.pendingMoves.then(async () => this.moveAlong(await pendingRoute, maxDuration));
  }

  /** Moves the marker along the vehicle's last track. The next report ends the replay. */
  replay(path: Position[]) {
    this.jumpTo(path[0]);
    this.isReplaying = true;
    this.moveAlong(path.slice(1), 2000 * path.length);
  }

  destroy() {
    this.isDestroyed = true;
    clearTimeout(this.timer);
  }

  private jumpTo(position: Position) {
    this.animation = new MarkerAnimation(position);
    this.isReplaying = false;
  }

  private moveAlong(path: Position[], maxDuration: number) {
    this.animation.addPoints(path, performance.now(), maxDuration);
    this.drawFrame();
  }

  /** Draws the marker at its current position, and again after `frameInterval` as long as it moves. */
  private readonly drawFrame = () => {
    clearTimeout(this.timer);
    if (this.isDestroyed) return;
    const trail = this.animation.advance(performance.now());
    const { position } = this.animation;
    this.map.moveMarker(markerId, position.lng, position.lat, this.picture, '', trail);
    this.map.keepInSight(position);
    if (!this.animation.isFinished) this.timer = setTimeout(this.drawFrame, frameInterval);
  };
}

const getPicture = ({ status, icon }: LiveRecord) => getLiveTrackIcon(statusColor[status], getVehicleOutline(icon));
