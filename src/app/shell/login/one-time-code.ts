import { signal } from '@angular/core';
import { hasValue } from '@app/services/missing-values';

const allowedTries = 5;

/**
 * A code sent to a phone, and the proof that its owner has read it. It holds for that number only, and five wrong
 * tries end it. It lives in memory alone and is never logged.
 */
export class OneTimeCode {
  private code?: number;
  private tries = 0;
  private sent = 0;

  /** The number whose code is out. */
  readonly sentTo = signal<string | undefined>(undefined);

  /** Makes a code, in place of any earlier one. It counts once `deliver` reports it as sent. */
  async send(number: string, deliver: (code: number) => Promise<boolean>, fixed?: number | string) {
    this.sentTo.set(undefined);
    const code = hasValue(fixed) ? Number(fixed) : fourDigits();
    const sent = ++this.sent;
    // An answer that comes after the next code was made is about an old one.
    if (!(await deliver(code)) || sent !== this.sent) return false;
    this.code = code;
    this.tries = 0;
    this.sentTo.set(number);
    return true;
  }

  /** Follows the number in the form: another one ends the code, for good. */
  keepFor(number: string) {
    if (this.sentTo() !== number) this.sentTo.set(undefined);
  }

  isRight(number: string, typed: string) {
    if (this.sentTo() !== number) return false;
    if (Number(typed) === this.code) return true;
    if (++this.tries === allowedTries) this.sentTo.set(undefined);
    return false;
  }
}

/** Evenly from 1000 to 9999: the last, incomplete round of 9000 values is drawn again. */
function fourDigits(): number {
  const [drawn] = crypto.getRandomValues(new Uint16Array(1));
  return drawn < 63_000 ? 1000 + (drawn % 9000) : fourDigits();
}
