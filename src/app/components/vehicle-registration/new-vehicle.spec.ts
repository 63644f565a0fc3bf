import { expect, it } from 'vitest';
import { buildWarrantyDates } from './new-vehicle';

it.each([
  ['2024-03-15', '2025-03-14'],
  ['2024-01-01', '2024-12-31'],
  ['2024-03-01', '2025-02-28'],
  ['2024-02-29', '2025-02-28'],
])('the warranty of a device assigned on %s ends on %s', (day, lastDay) => {
  expect(buildWarrantyDates(new Date(`${day}T10:00`))).toEqual({ convertedDate: day, DefaultWarnty: lastDay });
});
