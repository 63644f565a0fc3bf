import { Injectable, OnDestroy, signal } from '@angular/core';

/** How far a new vehicle has come. Another attempt goes on from there. */
@Injectable()
export class AddingProgress implements OnDestroy {
  /** Nothing while no vehicle is being added. */
  readonly shown = signal<{ value: number; text: string } | undefined>(undefined);
  private reached = { value: 0.25, text: 'Checking inventory' };
  private steps: ReturnType<typeof setTimeout>[] = [];

  begin() {
    this.shown.set(this.reached);
  }

  /** The bar follows a little later than the requests, so that each text can be read. */
  reach(value: number, text: string, after: number) {
    const show = () => {
      this.reached = { value, text };
      this.shown.set(this.reached);
    };
    this.steps.push(setTimeout(show, after));
  }

  stop() {
    this.steps.splice(0).forEach(clearTimeout);
    this.shown.set(undefined);
  }

  ngOnDestroy() {
    this.stop();
  }
}
