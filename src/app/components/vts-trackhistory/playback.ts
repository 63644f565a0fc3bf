import { computed, signal } from '@angular/core';
import { toSortableDate } from '@app/services/dates';
import type { BoundMap } from '@app/services/maps/bound-map';
import { parseNumber } from '@app/services/numbers';
import type { Position } from '@app/services/phone/position';
import { pathOf, toPosition, type TrackPoint } from './track';

const marker = 'playback';
const picture = 'assets/vtsicon/CAR/Running.svg';

interface Moment {
  status: string;
  timeStamp: string;
  speed: number | string;
  /** Kilometres since the playback began. */
  odometer: string;
  position?: Position;
}

/** Lets a car drive along a track. Standing points take no time: each step ends where the vehicle moves. */
export class Playback {
  readonly state = signal<'ready' | 'playing' | 'paused'>('ready');
  /** What the vehicle did at the point reached; nothing before the first start. */
  readonly moment = signal<Moment | undefined>(undefined);
  readonly isPlaying = computed(() => this.state() === 'playing');

  private readonly map: BoundMap;
  private readonly points: readonly TrackPoint[];
  private readonly clear: () => void;
  private interval: number;
  private liveCount = 0;
  private metres = 0;
  private reached?: Position;
  private timer?: ReturnType<typeof setInterval>;

  /** `clear` takes away what the map shows of the track. */
  constructor(map: BoundMap, points: readonly TrackPoint[], interval: number, clear: () => void) {
    this.map = map;
    this.points = points;
    this.interval = interval;
    this.clear = clear;
  }

  play() {
    if (this.liveCount === 0) {
      this.clear();
      this.metres = 0;
      this.reached = this.points.map(toPosition).find(place => place);
      this.showMarker();
    }
    this.fitWay();
    this.state.set('playing');
    this.start();
  }

  pause() {
    clearInterval(this.timer);
    this.state.set('paused');
    this.fitWay();
  }

  /** A running playback goes on at once. */
  setInterval(interval: number) {
    this.interval = interval;
    if (this.isPlaying()) this.start();
  }

  /** The commercial map moves the marker that was made last, so this one has to come after all others. */
  showMarker() {
    if (this.reached) this.map.addMarker(this.reached, marker, picture);
  }

  destroy() {
    clearInterval(this.timer);
  }

  /** Close to the car, the map would jump along with it. */
  private fitWay() {
    this.map.fitBounds(pathOf(this.points));
  }

  private start() {
    clearInterval(this.timer);
    this.timer = setInterval(() => this.step(), this.interval);
    this.step();
  }

  private step() {
    const trail = this.reached ? [this.reached] : [];
    let last: TrackPoint | undefined;
    let isMoving = false;
    while (!isMoving && this.liveCount < this.points.length) {
      last = this.points[this.liveCount];
      this.metres += parseNumber(last.odometer) || 0;
      const place = toPosition(last);
      if (place) trail.push(place);
      isMoving = !!place && this.liveCount > 0 && Number(last.speed) !== 0;
      this.liveCount++;
    }
    if (last) this.show(last, trail);
    if (isMoving) return;
    // The car stays at the end, and the next start begins anew.
    this.pause();
    this.liveCount = 0;
  }

  private show({ vehicleStatus, timeStamp, speed }: TrackPoint, trail: Position[]) {
    const position = trail.at(-1);
    this.moment.set({
      status: vehicleStatus || 'Running',
      timeStamp: toSortableDate(timeStamp),
      speed,
      odometer: (this.metres / 1000).toFixed(3),
      position,
    });
    if (position) {
      this.map.moveMarker(marker, position.lng, position.lat, picture, '', trail);
      this.map.keepInSight(position);
    }
    this.reached = position;
  }
}
