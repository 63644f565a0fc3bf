import type { Position } from '@app/services/phone/position';

/** Milliseconds that the marker takes from one point to the next. It moves faster if it would arrive too late. */
const maxMovementDuration = 3000;

/** A movement in a straight line to the next point. */
interface Movement {
  target: Position;
  duration: number;
}

/** Calculates the position of a marker that moves from point to point. All times are in milliseconds. */
export class MarkerAnimation {
  /** Position after the last call of `advance`. */
  position: Position;
  /** The last point that the marker has reached. The current movement started there. */
  private previousPoint: Position;
  /** When the marker reached `previousPoint`. */
  private startTime = 0;
  private currentMovement?: Movement;
  /** Points after the target of the current movement. */
  private remainingPoints: Position[] = [];
  /** Time by which the marker has to reach the end of its path. */
  private arrivalDeadline = 0;

  constructor(start: Position) {
    this.position = this.previousPoint = start;
  }

  get isFinished() {
    return !this.currentMovement && !this.remainingPoints.length;
  }

  /** Continues the animation through more points. The marker reaches the last one within `maxDuration`. */
  addPoints(points: Position[], now: number, maxDuration: number) {
    if (this.isFinished) this.startTime = now;
    this.remainingPoints.push(...points);
    this.arrivalDeadline = now + maxDuration;
  }

  /**
   * Moves the marker to its position at the time `now`. Returns its path since the last call; empty if it stood still.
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

  /** Removes the first of the remaining points, and returns the movement to it. */
  private takeNextMovement(): Movement {
    const target = this.remainingPoints.shift()!;
    const remainingTime = this.arrivalDeadline - this.startTime;
    if (remainingTime <= 0) return { target, duration: 0 };
    // Longer movements get more of the remaining time, so that the speed is even.
    const distance = calculateLength([this.previousPoint, target]);
    const remainingDistance = calculateLength([this.previousPoint, target, ...this.remainingPoints]);
    const fraction = remainingDistance ? distance / remainingDistance : 0;
    return { target, duration: Math.min(maxMovementDuration, remainingTime * fraction) };
  }
}

/** Returns the length of a path in degrees, which is accurate enough to compare distances of a few streets. */
function calculateLength(path: Position[]) {
  const distances = path.slice(1).map(({ lat, lng }, i) => Math.hypot(lat - path[i].lat, lng - path[i].lng));
  return distances.reduce((total, distance) => total + distance, 0);
}

/** Returns the position between `start` and `end` at a progress from 0 to 1. */
const interpolate = (start: Position, end: Position, progress: number): Position => ({
  lat: start.lat + (end.lat - start.lat) * progress,
  lng: start.lng + (end.lng - start.lng) * progress,
});
