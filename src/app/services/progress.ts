import { Injectable, signal } from '@angular/core';
import { firstValueFrom, from, ObservableInput } from 'rxjs';

/** Counts pending operations for the thin progress bar. Unlike the loader, the bar doesn't cover the screen. */
@Injectable({ providedIn: 'root' })
export class Progress {
  readonly pendingCount = signal(0);

  /**
   * Shows the progress bar while an operation is running, and returns its result. For an observable, that's the first
   * value.
   */
  async track<T>(operation: ObservableInput<T>): Promise<T> {
    this.pendingCount.update(count => count + 1);
    try {
      return await firstValueFrom(from(operation));
    } finally {
      this.pendingCount.update(count => count - 1);
    }
  }
}
