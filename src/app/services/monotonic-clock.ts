const measureOffset = () => Date.now() - performance.now();

/**
 * How far off a measured offset can be, in milliseconds. A bigger change means that the clock was corrected or the
 * device was asleep.
 */
const maxMeasuringError = 100;

let lastOffset = measureOffset();
/** Like `lastOffset`, but never decreases. */
let monotonicOffset = lastOffset;

/**
 * Returns a timestamp in milliseconds for measuring durations. Unlike `performance.now()` in some browsers, it includes
 * the time that the device was asleep. Unlike `Date.now()`, it never goes back when the system clock is corrected.
 */
export function monotonicNow() {
  const clockJump = measureOffset() - lastOffset;
  if (Math.abs(clockJump) > maxMeasuringError) {
    lastOffset += clockJump;
    // The clock jumps forward when the device wakes up, so a forward jump counts as elapsed time. A backward jump can
    // only be a correction, so we ignore it.
    if (clockJump > 0) monotonicOffset += clockJump;
  }
  return performance.now() + monotonicOffset;
}
