import { expect, test } from 'vitest';
import { formatRemainingValidity } from './remaining-validity';

test.each([
  ['2027-02-05', '400 days 12 months 1 years'],
  ['2026-01-02', '1 days 0 months 0 years'],
  ['2026-01-01', '0 days 0 months 0 years'],
  ['2025-12-31', '-1 days -1 months -1 years'],
])('a certificate that ends on %s is valid for %s', (endDate, remainingValidity) => {
  expect(formatRemainingValidity(endDate, Date.parse('2026-01-01T00:00:00Z'))).toBe(remainingValidity);
});
