import { inject, Injectable, linkedSignal } from '@angular/core';
import { Session } from '@app/services/session/session';

/** So many are offered, the newest first. */
const most = 6;

/**
 * The numbers that this user has found or made something with, by what their fields are called. One device is often
 * looked for on several pages, and nobody remembers an IMEI.
 */
@Injectable({ providedIn: 'root' })
export class FoundNumbers {
  private readonly numbers = linkedSignal({
    source: inject(Session).user,
    computation: (): Record<string, readonly string[]> => ({}),
  });

  of(label: string) {
    return this.numbers()[label] ?? [];
  }

  add(label: string, number: string) {
    const others = this.of(label).filter(other => other !== number);
    this.numbers.update(numbers => ({ ...numbers, [label]: [number, ...others].slice(0, most) }));
  }
}
