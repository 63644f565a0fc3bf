import { expect, it, vi } from 'vitest';
import { monotonicNow } from './monotonic-clock';

it('the monotonic clock includes sleep, and never goes back when the system clock is corrected', () => {
  vi.useFakeTimers();
  const [minute, hour] = [60_000, 3_600_000];
  const startTime = monotonicNow();
  const getElapsedMinutes = () => Math.round((monotonicNow() - startTime) / minute);
  vi.advanceTimersByTime(10 * minute);
  vi.setSystemTime(Date.now() - hour);
  expect(getElapsedMinutes()).toBe(10);
  vi.advanceTimersByTime(5 * minute);
  expect(getElapsedMinutes()).toBe(15);
  vi.setSystemTime(Date.now() + 8 * hour);
  expect(getElapsedMinutes()).toBe(15 + 8 * 60);
  vi.useRealTimers();
});
