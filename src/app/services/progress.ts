import { Injectable, signal } from '@angular/core';
import { firstValueFrom, from, ObservableInput } from 'rxjs';

/** Counts the operations in progress that show a thin progress bar, not the loader that covers the screen. */
@Injectable({ providedIn: 'root' })
export class Progress {
  readonly pendingCount = signal(0);

  /** Shows the progress bar until the operation has finished, and returns its result. */
  async track<T>(operation: ObservableInput<T>): Promise<T> {
    this.pendingCount.update(count => count + 1);
    try {
      return await firstValueFrom(from(operation));
    } finally {
      this.pendingCount.update(count => count - 1);
    }
  }
}
