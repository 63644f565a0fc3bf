const ahead = () => Date.now() - performance.now();

/** How far the clock is ahead of the page's own time, and the same without what was ever taken back. */
let [clock, kept] = [ahead(), ahead()];

/**
 * Milliseconds that tell how long ago something was. They go on while a device sleeps, which the page's own time may not,
 * and don't go back when somebody puts a fast clock right.
 */
export function monotonicNow() {
  const change = ahead() - clock;
  // Less is only how exactly the two are read.
  if (Math.abs(change) > 100) {
    clock += change;
    kept += Math.max(0, change);
  }
  return performance.now() + kept;
}
