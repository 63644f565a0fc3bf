import { computed, signal } from '@angular/core';
import { toSortableDate } from '@app/services/dates';
import type { BoundMap } from '@app/services/maps/bound-map';
import { parseNumber } from '@app/services/numbers';
import type { Position } from '@app/services/phone/position';
import { pathOf, toPosition, type TrackPoint } from './track';

const markerId = 'playback';
const markerIcon = 'assets/vtsicon/CAR/Running.svg';

/** What the vehicle did at the current point of the playback. */
interface Moment {
  status: string;
  timeStamp: string;
  speed: number | string;
  /** Kilometres since the start of the playback. */
  odometer: string;
  position?: Position;
}

/** Moves a car along a track on the map. Each step goes to the next point with movement, so that stops take no time. */
export class Playback {
  readonly state = signal<'ready' | 'playing' | 'paused'>('ready');
  /** `undefined` before the first start. */
  readonly moment = signal<Moment | undefined>(undefined);
  readonly isPlaying = computed(() => this.state() === 'playing');

  private readonly map: BoundMap;
  private readonly points: readonly TrackPoint[];
  private readonly clearMap: () => void;
  /** Milliseconds between two steps. */
  private interval: number;
  /** Number of points that have been played. */
  private liveCount = 0;
  private metres = 0;
  private markerPosition?: Position;
  private timer?: ReturnType<typeof setInterval>;

  /** `clearMap` removes the track and its markers, before the car draws the track again. */
  constructor(map: BoundMap, points: readonly TrackPoint[], interval: number, clearMap: () => void) {
    this.map = map;
    this.points = points;
    this.interval = interval;
    this.clearMap = clearMap;
  }

  play() {
    const isAtStart = this.liveCount === 0;
    if (isAtStart) {
      this.clearMap();
      this.metres = 0;
      this.markerPosition = this.points.map(toPosition).find(position => position);
      this.showMarker();
    }
    this.showWholeTrack();
    this.state.set('playing');
    this.startTimer();
  }

  pause() {
    clearInterval(this.timer);
    this.state.set('paused');
    this.showWholeTrack();
  }

  /** Sets the milliseconds between two steps, and takes the next step at once if the playback is running. */
  setInterval(interval: number) {
    this.interval = interval;
    if (this.isPlaying()) this.startTimer();
  }

  /**
   * Has to be called after other markers were added, because the commercial map moves the marker that was added last.
   */
  showMarker() {
    if (this.markerPosition) this.map.addMarker(this.markerPosition, markerId, markerIcon);
  }

  destroy() {
    clearInterval(this.timer);
  }

  /** Zooms out, because a closer map would have to jump with each step of the car. */
  private showWholeTrack() {
    this.map.fitBounds(pathOf(this.points));
  }

  private startTimer() {
    clearInterval(this.timer);
    this.timer = setInterval(() => this.step(), this.interval);
    this.step();
  }

  /** Moves to the next point with movement, or to the last point if there is none. */
  private step() {
    const trail = this.markerPosition ? [this.markerPosition] : [];
    let point: TrackPoint | undefined;
    let isMoving = false;
    while (!isMoving && this.liveCount < this.points.length) {
      point = this.points[this.liveCount];
      this.metres += parseNumber(point.odometer) || 0;
      const position = toPosition(point);
      if (position) trail.push(position);
      const isFirstPoint = this.liveCount === 0;
      isMoving = !!position && !isFirstPoint && Number(point.speed) !== 0;
      this.liveCount++;
    }
    if (point) this.moveTo(point, trail);
    if (isMoving) return;
    // The end of the track: the car stays there, and the next start begins with the first point.
    this.pause();
    this.liveCount = 0;
  }

  /** `trail` contains the positions since the last step. */
  private moveTo({ vehicleStatus, timeStamp, speed }: TrackPoint, trail: Position[]) {
    const position = trail.at(-1);
    this.moment.set({
      status: vehicleStatus || 'Running',
      timeStamp: toSortableDate(timeStamp),
      speed,
      odometer: (this.metres / 1000).toFixed(3),
      position,
    });
    if (position) {
      this.map.moveMarker(markerId, position.lng, position.lat, markerIcon, '', trail);
      this.map.keepInSight(position);
    }
    this.markerPosition = position;
  }
}
