import { Injectable, OnDestroy, signal } from '@angular/core';

interface ProgressStep {
  /** From 0 to 1. */
  fraction: number;
  text: string;
}

/** Progress of adding a vehicle. After a failure, the next attempt continues from the last step. */
@Injectable()
export class AddVehicleProgress implements OnDestroy {
  /** Step to show; `undefined` while no vehicle is being added. */
  readonly currentStep = signal<ProgressStep | undefined>(undefined);
  private lastStep: ProgressStep = { fraction: 0.25, text: 'Checking inventory' };
  private timers: ReturnType<typeof setTimeout>[] = [];

  start() {
    this.currentStep.set(this.lastStep);
  }

  /** Shows a step after a delay in milliseconds, because the requests are faster than users can read. */
  scheduleStep(step: ProgressStep, delay: number) {
    const showStep = () => {
      this.lastStep = step;
      this.currentStep.set(step);
    };
    this.timers.push(setTimeout(showStep, delay));
  }

  stop() {
    this.timers.forEach(timer => clearTimeout(timer));
    this.timers = [];
    this.currentStep.set(undefined);
  }

  ngOnDestroy() {
    this.stop();
  }
}
