import { Injectable, signal } from '@angular/core';
import { firstValueFrom, from, ObservableInput } from 'rxjs';

/** What people wait for while no loader covers the screen. A thin bar tells of it. */
@Injectable({ providedIn: 'root' })
export class Progress {
  readonly pendingCount = signal(0);

  async track<T>(answer: ObservableInput<T>): Promise<T> {
    this.pendingCount.update(count => count + 1);
    try {
      return await firstValueFrom(from(answer));
    } finally {
      this.pendingCount.update(count => count - 1);
    }
  }
}
