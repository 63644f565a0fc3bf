import { markerLayer } from '@app/services/maps/map-layers';
import { type LiveRecord, getPosition } from '@app/services/live/live-record';
import { getLiveTrackIcon, getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';
import { moveMarker } from '@app/components/vehicle-map/move-marker';
import { MarkerAnimation } from './marker-animation';
import { pollInterval } from './follow-vehicle';
import type { RouteFinder } from './route-finder';

const markerId = 'livetrack';
/**
 * Delay between animation frames, in milliseconds. On the tile map, each frame redraws the whole map, so we keep the
 * frame rate low.
 */
const frameInterval = 30;
/** Time allowed for a replay, in milliseconds per point. */
const replayTimePerPoint = 2000;

/** Map marker that follows a vehicle along the streets from one reported position to the next. */
export class LiveMarker {
  private readonly map: BoundMap;
  private readonly routeFinder: RouteFinder;

  private animation: MarkerAnimation;
  private icon: string;
  private lastReportedPosition: Position;
  private lastReportTime = performance.now();
  private isReplaying = false;
  private isDestroyed = false;
  private timer?: ReturnType<typeof setTimeout>;
  /**
   * Resolves once the routes of all reports so far have been added to the animation. Each report waits for the previous
   * one, so the routes stay in order.
   */
  private pendingMoves: Promise<unknown> = Promise.resolve();

  constructor(map: BoundMap, routeFinder: RouteFinder, vehicle: LiveRecord) {
    this.map = map;
    this.routeFinder = routeFinder;
    const position = getPosition(vehicle);
    this.lastReportedPosition = position;
    this.animation = new MarkerAnimation(position);
    this.icon = getMarkerIcon(vehicle);
    map.addMarker(position, markerId, this.icon);
    map.setCenter(position);
    map.fitBounds(markerLayer);
  }

  /** Moves the marker to the vehicle's latest position and updates its icon. */
  moveMarkerTo(vehicle: LiveRecord) {
    this.icon = getMarkerIcon(vehicle);
    const previousPosition = this.lastReportedPosition;
    const position = getPosition(vehicle);
    const hasMoved = position.lat !== previousPosition.lat || position.lng !== previousPosition.lng;
    if (!hasMoved) {
      this.drawFrame();
      return;
    }
    // Cut the replay short, and continue from where the vehicle was at the previous report.
    if (this.isReplaying) this.jumpTo(previousPosition);

    const now = performance.now();
    // Try to arrive before the next report, which will probably take about as long as this one did.
    const expectedReportInterval = Math.min(pollInterval, now - this.lastReportTime);
    const isStanding = vehicle.status === 'Idle';
    const jumpDuration = 0;
    const maxDuration = isStanding ? jumpDuration : expectedReportInterval;
    this.lastReportTime = now;
    this.lastReportedPosition = position;
    const pendingRoute = this.routeFinder.findRoute(previousPosition, position, vehicle.distTrav);
    this.pendingMoves = this.pendingMoves.then(async () => this.moveAlong(await pendingRoute, maxDuration));
  }

  /** Replays a path that the vehicle took earlier. Stops early if the vehicle reports a new position. */
  replay(path: Position[]) {
    const [start, ...remainingPath] = path;
    this.jumpTo(start);
    this.isReplaying = true;
    this.moveAlong(remainingPath, replayTimePerPoint * path.length);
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

  /** Draws the marker at its current position, and schedules the next frame if it's still moving. */
  private readonly drawFrame = () => {
    clearTimeout(this.timer);
    if (this.isDestroyed) return;
    const trail = this.animation.advance(performance.now());
    const { position } = this.animation;
    moveMarker(this.map, markerId, { position, icon: this.icon, trail });
    if (!this.animation.isFinished) this.timer = setTimeout(this.drawFrame, frameInterval);
  };
}

const getMarkerIcon = ({ status, icon: vehicleKind }: LiveRecord) =>
  getLiveTrackIcon(statusColor[status], getVehicleOutline(vehicleKind));
