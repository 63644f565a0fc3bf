import { computed, signal } from '@angular/core';
import { toSortableDate } from '@app/services/dates';
import type { BoundMap } from '@app/services/maps/bound-map';
import { parseNumber } from '@app/services/numbers';
import type { Position } from '@app/services/phone/position';
import { moveMarker } from '@app/components/vehicle-map/move-marker';
import { toPath, toPosition, type TrackPoint } from './track';

const markerId = 'playback';
/** An empty status means that the vehicle was running. */
const defaultStatus = 'Running';
const carIcon = 'assets/vtsicon/CAR/Running.svg';

/** What the vehicle reported at the current point of the playback. */
interface PlaybackReading {
  status: string;
  timeStamp: string;
  speed: number | string;
  /** Distance since the start of the playback. */
  drivenKilometres: string;
  position?: Position;
}

/**
 * Plays back a track by moving a car along it on the map. Each step jumps to the next point where the vehicle was
 * moving, so the user doesn't have to sit through its stops.
 */
export class Playback {
  readonly state = signal<'ready' | 'playing' | 'paused'>('ready');
  /** `undefined` until the playback starts. */
  readonly currentReading = signal<PlaybackReading | undefined>(undefined);
  readonly isPlaying = computed(() => this.state() === 'playing');

  private readonly map: BoundMap;
  private readonly points: readonly TrackPoint[];
  private readonly clearMap: () => void;
  /** Delay between two steps, in milliseconds. */
  private stepInterval: number;
  private nextPointIndex = 0;
  private drivenMetres = 0;
  private carPosition?: Position;
  private timer?: ReturnType<typeof setInterval>;

  /**
   * `clearMap` removes the track and its markers. It's called whenever the playback starts from the beginning, because
   * the car then draws the track again as it moves.
   */
  constructor(map: BoundMap, points: readonly TrackPoint[], stepInterval: number, clearMap: () => void) {
    this.map = map;
    this.points = points;
    this.stepInterval = stepInterval;
    this.clearMap = clearMap;
  }

  play() {
    const isAtStart = this.nextPointIndex === 0;
    if (isAtStart) {
      this.clearMap();
      this.drivenMetres = 0;
      this.carPosition = toPath(this.points)[0];
      this.showCar();
    }
    this.fitMapToTrack();
    this.state.set('playing');
    this.startTimer();
  }

  pause() {
    clearInterval(this.timer);
    this.state.set('paused');
    this.fitMapToTrack();
  }

  /**
   * Changes the delay between steps, in milliseconds. If the playback is running, the next step follows immediately.
   */
  setStepInterval(stepInterval: number) {
    this.stepInterval = stepInterval;
    if (this.isPlaying()) this.startTimer();
  }

  /**
   * Adds the car to the map. Call this again after redrawing the other markers, because clearing them also removes the
   * car. The car must be added last, because the commercial map always moves the marker that was added last.
   */
  showCar() {
    if (this.carPosition) this.map.addMarker(this.carPosition, markerId, carIcon);
  }

  destroy() {
    clearInterval(this.timer);
  }

  /**
   * Fits the whole track on the map. If we zoomed in any closer, the map would have to keep jumping to follow the car.
   */
  private fitMapToTrack() {
    this.map.fitBounds(toPath(this.points));
  }

  private startTimer() {
    clearInterval(this.timer);
    this.timer = setInterval(() => this.step(), this.stepInterval);
    this.step();
  }

  /** Jumps to the next point where the vehicle was moving, or to the last point if it didn't move again. */
  private step() {
    // The car is already at the first point, so the earliest possible target is the second one.
    let targetIndex = Math.max(this.nextPointIndex, 1);
    while (targetIndex < this.points.length && !isMoving(this.points[targetIndex])) targetIndex++;
    const isAtEnd = targetIndex >= this.points.length;

    const passedPoints = this.points.slice(this.nextPointIndex, targetIndex + 1);
    if (passedPoints.length) this.moveThrough(passedPoints);
    // At the end of the track, leave the car where it is. The next `play` starts from the beginning.
    this.nextPointIndex = isAtEnd ? 0 : targetIndex + 1;
    if (isAtEnd) this.pause();
  }

  private moveThrough(passedPoints: TrackPoint[]) {
    for (const { odometer: metresSincePreviousPoint } of passedPoints)
      this.drivenMetres += parseNumber(metresSincePreviousPoint) || 0;
    const trail = [this.carPosition, ...passedPoints.map(toPosition)].filter(position => position !== undefined);
    const position = trail.at(-1);
    const { vehicleStatus, timeStamp, speed } = passedPoints.at(-1)!;
    this.currentReading.set({
      status: vehicleStatus || defaultStatus,
      timeStamp: toSortableDate(timeStamp),
      speed,
      drivenKilometres: (this.drivenMetres / 1000).toFixed(3),
      position,
    });
    if (position) moveMarker(this.map, markerId, { position, icon: carIcon, trail });
    this.carPosition = position;
  }
}

const isMoving = (point: TrackPoint) => !!toPosition(point) && Number(point.speed) !== 0;
