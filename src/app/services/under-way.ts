import { Injectable, signal } from '@angular/core';
import { firstValueFrom, from, ObservableInput } from 'rxjs';

/** What people wait for while no loader covers the screen. A thin bar tells of it. */
@Injectable({ providedIn: 'root' })
export class UnderWay {
  readonly count = signal(0);

  async follow<T>(answer: ObservableInput<T>): Promise<T> {
    this.count.update(count => count + 1);
    try {
      return await firstValueFrom(from(answer));
    } finally {
      this.count.update(count => count - 1);
    }
  }
}
