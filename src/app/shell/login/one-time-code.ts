import { signal } from '@angular/core';
import { hasValue } from '@app/services/missing-values';

const maxWrongAttempts = 5;

/**
 * A one-time code that we send to a phone to verify its number. It's only valid for that number, and expires after five
 * wrong attempts. We keep it in memory only and never log it.
 */
export class OneTimeCode {
  private code?: number;
  private wrongAttempts = 0;
  private latestRequestNumber = 0;

  /** The phone number that the current code is valid for, or `undefined` if there's no valid code. */
  readonly phoneNumberWithCode = signal<string | undefined>(undefined);

  /**
   * Creates a code and sends it with `deliver`. Any earlier code becomes invalid immediately, and the new one becomes
   * valid once `deliver` resolves to `true`. Returns `false` if `deliver` resolves to `false`, or if a newer code was
   * requested in the meantime. Test accounts for the parents' app have a `fixedCode`.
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

  /** Returns whether the user has typed the right code. After too many wrong attempts, the code becomes invalid. */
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
  // 65,536 random numbers don't divide evenly into 9000 codes, which would make low codes more likely. So only use the
  // first 7 × 9000 numbers, and draw again for the rest.
  const isUsable = randomNumber < 7 * codeCount;
  return isUsable ? lowestCode + (randomNumber % codeCount) : createFourDigitCode();
}
