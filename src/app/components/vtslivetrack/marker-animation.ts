import type { Position } from '@app/services/phone/position';

/**
 * How long the marker takes from one point to the next, in milliseconds. It speeds up if it would otherwise arrive
 * late.
 */
const maxMovementDuration = 3000;

/** A straight-line movement to the next point. */
interface Movement {
  target: Position;
  duration: number;
}

/** Calculates the position of a marker that moves from point to point. All times are in milliseconds. */
export class MarkerAnimation {
  /** The marker's position as of the last `advance` call. */
  position: Position;
  /** The last point that the marker has reached. The current movement started there. */
  private previousPoint: Position;
  /** When the marker set off from `previousPoint`. */
  private startTime = 0;
  private currentMovement?: Movement;
  /** Points still to visit after the current movement. */
  private remainingPoints: Position[] = [];
  /** Time by which the marker has to reach the end of its path. */
  private arrivalDeadline = 0;

  constructor(start: Position) {
    this.position = this.previousPoint = start;
  }

  get isFinished() {
    return !this.currentMovement && !this.remainingPoints.length;
  }

  /**
   * Adds points to the path. Once the current movement is complete, the marker speeds up as needed to reach the last
   * point within `maxDuration`.
   */
  addPoints(points: Position[], now: number, maxDuration: number) {
    if (this.isFinished) this.startTime = now;
    this.remainingPoints.push(...points);
    this.arrivalDeadline = now + maxDuration;
  }

  /**
   * Moves the marker to where it should be at the time `now`. Returns the path it took since the last call, or an empty
   * array if it had already reached the last point.
   */
  advance(now: number): Position[] {
    if (this.isFinished) return [];
    const path = [this.position];
    while (!this.isFinished) {
      this.currentMovement ??= this.takeNextMovement();
      const { target, duration } = this.currentMovement;
      const endTime = this.startTime + duration;
      if (now < endTime) {
        const progress = (now - this.startTime) / duration;
        path.push(interpolate(this.previousPoint, target, progress));
        break;
      }
      path.push(target);
      this.previousPoint = target;
      this.startTime = endTime;
      this.currentMovement = undefined;
    }
    this.position = path.at(-1)!;
    return path;
  }

  /** Takes the next point off the list, and works out how long the marker may take to get there. */
  private takeNextMovement(): Movement {
    const target = this.remainingPoints.shift()!;
    const remainingTime = this.arrivalDeadline - this.startTime;
    if (remainingTime <= 0) return { target, duration: 0 };
    // Split the remaining time by distance, so the marker moves at an even speed.
    const distance = calculateLength([this.previousPoint, target]);
    const remainingDistance = calculateLength([this.previousPoint, target, ...this.remainingPoints]);
    const fraction = remainingDistance ? distance / remainingDistance : 0;
    return { target, duration: Math.min(maxMovementDuration, remainingTime * fraction) };
  }
}

/** Returns a path's length in degrees, which is accurate enough for comparing distances of a few streets. */
function calculateLength(path: Position[]) {
  const distances = path.slice(1).map(({ lat, lng }, i) => Math.hypot(lat - path[i].lat, lng - path[i].lng));
  return distances.reduce((total, distance) => total + distance, 0);
}

/** Returns the position part of the way from `start` to `end`. `progress` goes from 0 to 1. */
const interpolate = (start: Position, end: Position, progress: number): Position => ({
  lat: start.lat + (end.lat - start.lat) * progress,
  lng: start.lng + (end.lng - start.lng) * progress,
});
