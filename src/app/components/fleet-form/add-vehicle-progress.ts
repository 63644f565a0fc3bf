import { Injectable, OnDestroy, signal } from '@angular/core';

interface ProgressStep {
  /** Filled part of the progress bar, from 0 to 1. */
  fraction: number;
  text: string;
}

const firstStep: ProgressStep = { fraction: 0.25, text: 'Checking inventory' };

/**
 * What the user sees after a step. The texts don't match the steps exactly. Each step appears after a delay in
 * milliseconds, because the requests are faster than users can read.
 */
const completedSteps = {
  deviceInInventory: { fraction: 0.6, text: 'Plate number added successfully', delay: 2000 },
  deviceAssigned: { fraction: 0.85, text: 'Sim added successfully', delay: 4000 },
  vehicleSaved: { fraction: 1, text: 'Form submited succesfully', delay: 5000 },
};

/** Progress of adding a vehicle. After a failure, the next attempt continues from the last step. */
@Injectable()
export class AddVehicleProgress implements OnDestroy {
  /** Step to show; `undefined` while no vehicle is being added. */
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
