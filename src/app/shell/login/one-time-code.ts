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
  private latestRequestNumber = 0;

  /** The phone number that the current code is valid for, or `undefined` if there's no valid code. */
  readonly phoneNumberWithCode = signal<string | undefined>(undefined);

  /**
   * Creates a code that replaces any earlier one, and returns whether it was sent. It becomes valid when `deliver`
   * returns `true`. Test accounts have a fixed code.
   */
  async send(phoneNumber: string, deliver: (code: number) => Promise<boolean>, fixedCode?: number | string) {
    this.phoneNumberWithCode.set(undefined);
    const code = hasValue(fixedCode) ? Number(fixedCode) : createFourDigitCode();
    const requestNumber = ++this.latestRequestNumber;
    const isDelivered = await deliver(code);
    const hasRequestedNewerCode = requestNumber !== this.latestRequestNumber;
    if (!isDelivered || hasRequestedNewerCode) return false;

    this.code = code;
    this.wrongAttempts = 0;
    this.phoneNumberWithCode.set(phoneNumber);
    return true;
  }

  /** Invalidates the code if the user has changed the phone number in the form. */
  invalidateForOtherNumber(phoneNumber: string) {
    if (this.phoneNumberWithCode() !== phoneNumber) this.phoneNumberWithCode.set(undefined);
  }

  /** Returns whether the typed code is right, and counts wrong attempts. */
  verify(phoneNumber: string, typedCode: string) {
    if (this.phoneNumberWithCode() !== phoneNumber) return false;
    if (Number(typedCode) === this.code) return true;
    this.wrongAttempts++;
    if (this.wrongAttempts === maxWrongAttempts) this.phoneNumberWithCode.set(undefined);
    return false;
  }
}

const lowestCode = 1000;
const codeCount = 9000;

function createFourDigitCode(): number {
  const [randomNumber] = crypto.getRandomValues(new Uint16Array(1));
  // The 65,536 possible numbers can't be shared out evenly among 9000 codes. So only use the first 7 × 9000 numbers,
  // and draw again for the others. Otherwise low codes would be more likely.
  const isUsable = randomNumber < 7 * codeCount;
  return isUsable ? lowestCode + (randomNumber % codeCount) : createFourDigitCode();
}
