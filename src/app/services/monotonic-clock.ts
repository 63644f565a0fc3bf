/** Returns the difference between the system clock and the page's timer, in milliseconds. */
const measureOffset = () => Date.now() - performance.now();

/** In milliseconds. */
const maxMeasuringError = 100;

let lastOffset = measureOffset();
/** Like `lastOffset`, but never decreases. */
let monotonicOffset = lastOffset;

/**
 * Returns a time in milliseconds for measuring durations. It includes the time that a device sleeps, unlike
 * `performance.now()` in some browsers, and never goes back if the system clock is corrected, unlike `Date.now()`.
 */
export function monotonicNow() {
  const offsetChange = measureOffset() - lastOffset;
  if (Math.abs(offsetChange) > maxMeasuringError) {
    lastOffset += offsetChange;
    monotonicOffset += Math.max(0, offsetChange);
  }
  return performance.now() + monotonicOffset;
}
