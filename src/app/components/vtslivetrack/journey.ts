import type { Position } from '@app/services/phone/position';

/** Milliseconds from one point to the next, unless the marker has to hurry. */
const usual = 3000;

/** Where a marker is while it moves from point to point. */
export class MarkerAnimation {
  /** Where it was last seen. */
  position: Position;
  /** The last point that it has passed, and when. */
  private from: Position;
  private since = 0;
  private leg?: { to: Position; lasts: number };
  private ahead: Position[] = [];
  private arrival = 0;

  constructor(start: Position) {
    this.position = this.from = start;
  }

  get isFinished() {
    return !this.leg && !this.ahead.length;
  }

  /** Goes on through more points: to the last one within so many milliseconds, if the usual pace is too slow for that. */
  addPoints(points: Position[], now: number, within: number) {
    if (this.isFinished) this.since = now;
    this.ahead.push(...points);
    this.arrival = now + within;
  }

  /** The way since the last call, from where the marker was to where it is now; nothing while it stands. */
  advance(now: number): Position[] {
    const way = [this.position];
    while ((this.leg ??= this.nextLeg())) {
      const { to, lasts } = this.leg;
      if (now < this.since + lasts) {
        way.push(between(this.from, to, (now - this.since) / lasts));
        break;
      }
      way.push(to);
      this.from = to;
      this.since += lasts;
      this.leg = undefined;
    }
    this.position = way.at(-1)!;
    return way.length > 1 ? way : [];
  }

  private nextLeg() {
    const to = this.ahead.shift();
    const left = this.arrival - this.since;
    if (!to || left <= 0) return to && { to, lasts: 0 };
    const way = [this.from, to, ...this.ahead];
    const lengths = way.slice(1).map((point, i) => Math.hypot(point.lat - way[i].lat, point.lng - way[i].lng));
    const rest = lengths.reduce((sum, length) => sum + length, 0);
    const share = rest ? lengths[0] / rest : 0;
    return { to, lasts: Math.min(usual, left * share) };
  }
}

const between = (from: Position, to: Position, share: number): Position => ({
  lat: from.lat + (to.lat - from.lat) * share,
  lng: from.lng + (to.lng - from.lng) * share,
});
