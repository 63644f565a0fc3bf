const day = 86_400_000;

/** How long it is until a day, which begins at midnight UTC. Each count is the whole span, not what the others leave. */
export function validSpan(until: string, now = Date.now()) {
  const days = Math.floor((Date.parse(until) - now) / day);
  const months = Math.floor(days / 31);
  return `${days} days ${months} months ${Math.floor(months / 12)} years`;
}
