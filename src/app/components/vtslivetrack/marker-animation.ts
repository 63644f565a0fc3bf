import type { Position } from '@app/services/phone/position';

/** Milliseconds from one point to the next, unless the marker has to arrive earlier. */
const defaultDuration = 3000;

/** Calculates the position of a marker that moves from point to point. All times are in milliseconds. */
export class MarkerAnimation {
  /** Position after the last call of `advance`. */
  position: Position;
  /** The last point that the marker has reached, and when. */
  private lastPoint: Position;
  private reachedAt = 0;
  /** The movement to the next point. */
  private movement?: { target: Position; duration: number };
  private remainingPoints: Position[] = [];
  /** Latest time for reaching the last point. */
  private arrivalTime = 0;

  constructor(start: Position) {
    this.position = this.lastPoint = start;
  }

  get isFinished() {
    return !this.movement && !this.remainingPoints.length;
  }

  /** Continues the animation through more points. The marker reaches the last one within `maxDuration`. */
  addPoints(points: Position[], now: number, maxDuration: number) {
    if (this.isFinished) this.reachedAt = now;
    this.remainingPoints.push(...points);
    this.arrivalTime = now + maxDuration;
  }

  /** Moves the marker. Returns its path since the last call; empty if it is standing still. */
  advance(now: number): Position[] {
    const path = [this.position];
    while (!this.isFinished) {
      const { target, duration } = (this.movement ??= this.startNextMovement());
      if (now < this.reachedAt + duration) {
        path.push(interpolate(this.lastPoint, target, (now - this.reachedAt) / duration));
        break;
      }
      path.push(target);
      this.lastPoint = target;
      this.reachedAt += duration;
      this.movement = undefined;
    }
    this.position = path.at(-1)!;
    return path.length > 1 ? path : [];
  }

  /** Returns the movement to the next of the remaining points. */
  private startNextMovement() {
    const target = this.remainingPoints.shift()!;
    const remainingTime = this.arrivalTime - this.reachedAt;
    if (remainingTime <= 0) return { target, duration: 0 };
    // Share the remaining time among the points by their distances, so that the speed is even.
    const points = [this.lastPoint, target, ...this.remainingPoints];
    const distances = points
      .slice(1)
      .map((point, i) => Math.hypot(point.lat - points[i].lat, point.lng - points[i].lng));
    const totalDistance = distances.reduce((sum, distance) => sum + distance, 0);
    const share = totalDistance ? distances[0] / totalDistance : 0;
    return { target, duration: Math.min(defaultDuration, remainingTime * share) };
  }
}

/** Returns the position at a share, from 0 to 1, of the line between two positions. */
const interpolate = (from: Position, to: Position, share: number): Position => ({
  lat: from.lat + (to.lat - from.lat) * share,
  lng: from.lng + (to.lng - from.lng) * share,
});
