import { Injectable, OnDestroy, signal } from '@angular/core';

/** Progress of adding a vehicle. After a failure, the next attempt continues from the last step. */
@Injectable()
export class AddVehicleProgress implements OnDestroy {
  /** Step to show; `undefined` while no vehicle is being added. */
  readonly current = signal<{ value: number; text: string } | undefined>(undefined);
  private lastStep = { value: 0.25, text: 'Checking inventory' };
  private timers: ReturnType<typeof setTimeout>[] = [];

  start() {
    this.current.set(this.lastStep);
  }

  /** Shows a step after a delay in milliseconds, because the requests are faster than users can read. */
  schedule(value: number, text: string, delay: number) {
    const show = () => {
      this.lastStep = { value, text };
      this.current.set(this.lastStep);
    };
    this.timers.push(setTimeout(show, delay));
  }

  stop() {
    this.timers.splice(0).forEach(clearTimeout);
    this.current.set(undefined);
  }

  ngOnDestroy() {
    this.stop();
  }
}
