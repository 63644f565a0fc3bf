const millisecondsPerDay = 86_400_000;

/**
 * Returns the time left until a date (midnight UTC), such as "400 days 12 months 1 years". Each of the three numbers
 * describes the whole time span, so they must not be added up.
 */
export function formatRemainingValidity(endDate: string, now = Date.now()) {
  const days = Math.floor((Date.parse(endDate) - now) / millisecondsPerDay);
  const months = Math.floor(days / 31);
  const years = Math.floor(months / 12);
  return `${days} days ${months} months ${years} years`;
}
