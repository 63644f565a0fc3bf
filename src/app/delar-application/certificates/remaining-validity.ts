const millisecondsPerDay = 86_400_000;

/**
 * Formats the time left until a date begins (in UTC), e.g. "400 days 12 months 1 years". Each number expresses the
 * whole period in its own unit, so don't add them up.
 */
export function formatRemainingValidity(endDate: string, now = Date.now()) {
  const days = Math.floor((Date.parse(endDate) - now) / millisecondsPerDay);
  const months = Math.floor(days / 31);
  const years = Math.floor(months / 12);
  return `${days} days ${months} months ${years} years`;
}
