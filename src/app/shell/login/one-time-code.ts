import { signal } from '@angular/core';
import { hasValue } from '@app/services/missing-values';

const maxWrongAttempts = 5;

/**
 * A code that is sent to a phone to verify its number. It is valid for that number only, and expires after five wrong
 * attempts. It is kept in memory only and never logged.
 */
export class OneTimeCode {
  private code?: number;
  private wrongAttempts = 0;
  private createdCodes = 0;

  /** The phone number that has a valid code, or `undefined`. */
  readonly sentTo = signal<string | undefined>(undefined);

  /**
   * Creates a code that replaces any earlier one, and returns whether it was sent. It becomes valid when `deliver`
   * returns `true`. Test accounts have a fixed code.
   */
  async send(number: string, deliver: (code: number) => Promise<boolean>, fixedCode?: number | string) {
    this.sentTo.set(undefined);
    const code = hasValue(fixedCode) ? Number(fixedCode) : createFourDigitCode();
    const codeNumber = ++this.createdCodes;
    const isDelivered = await deliver(code);
    // The user may have requested another code in the meantime.
    const isReplaced = codeNumber !== this.createdCodes;
    if (!isDelivered || isReplaced) return false;
    this.code = code;
    this.wrongAttempts = 0;
    this.sentTo.set(number);
    return true;
  }

  /** Invalidates the code if the user has changed the phone number in the form. */
  keepFor(number: string) {
    if (this.sentTo() !== number) this.sentTo.set(undefined);
  }

  isRight(number: string, typed: string) {
    if (this.sentTo() !== number) return false;
    if (Number(typed) === this.code) return true;
    if (++this.wrongAttempts === maxWrongAttempts) this.sentTo.set(undefined);
    return false;
  }
}

/**
 * Returns a random number from 1000 to 9999. Draws again from 63,000 (7 × 9000) on, because the remainder would make
 * low numbers more likely.
 */
function createFourDigitCode(): number {
  const [randomNumber] = crypto.getRandomValues(new Uint16Array(1));
  return randomNumber < 63_000 ? 1000 + (randomNumber % 9000) : createFourDigitCode();
}
