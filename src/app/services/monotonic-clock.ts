/** Returns the difference between the system clock and the page's timer, in milliseconds. */
const measureOffset = () => Date.now() - performance.now();

/**
 * Largest inaccuracy of a measured offset, in milliseconds. A larger change means that the clock was corrected or the
 * device has slept.
 */
const maxMeasuringError = 100;

let lastOffset = measureOffset();
/** Like `lastOffset`, but never decreases. */
let monotonicOffset = lastOffset;

/**
 * Returns a time in milliseconds for measuring durations. It includes the time that a device sleeps, unlike
 * `performance.now()` in some browsers, and never goes back if the system clock is corrected, unlike `Date.now()`.
 */
export function monotonicNow() {
  const clockJump = measureOffset() - lastOffset;
  if (Math.abs(clockJump) > maxMeasuringError) {
    lastOffset += clockJump;
    // The clock jumps forward when the device wakes up. It only jumps back when it is corrected, which must not count.
    if (clockJump > 0) monotonicOffset += clockJump;
  }
  return performance.now() + monotonicOffset;
}
