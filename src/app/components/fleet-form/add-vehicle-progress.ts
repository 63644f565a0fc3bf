import { Injectable, OnDestroy, signal } from '@angular/core';

interface ProgressStep {
  /** How much of the progress bar is filled, from 0 to 1. */
  fraction: number;
  text: string;
}

const firstStep: ProgressStep = { fraction: 0.25, text: 'Checking inventory' };

/**
 * The progress shown after each step. The texts don't quite match the steps. Each one appears after a `delay` in
 * milliseconds, because the requests finish faster than users can read.
 */
const completedSteps = {
  deviceInInventory: { fraction: 0.6, text: 'Plate number added successfully', delay: 2000 },
  deviceAssigned: { fraction: 0.85, text: 'Sim added successfully', delay: 4000 },
  vehicleSaved: { fraction: 1, text: 'Form submited succesfully', delay: 5000 },
};

/**
 * Progress shown while a vehicle is being added. If an attempt fails, the next one picks up from the last step shown.
 */
@Injectable()
export class AddVehicleProgress implements OnDestroy {
  /** The step to show. `undefined` until the user saves a new vehicle, and again if that fails. */
  readonly currentStep = signal<ProgressStep | undefined>(undefined);
  private lastStep = firstStep;
  private timers: ReturnType<typeof setTimeout>[] = [];

  start() {
    this.currentStep.set(this.lastStep);
  }

  scheduleStep(name: keyof typeof completedSteps) {
    const { delay, ...step } = completedSteps[name];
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
