/**
 * A long list in pieces. Each goes into an element of its own with `content-visibility: auto`, so that the browser
 * passes over hundreds of them at a time while it scrolls; the same on every single row costs more than it saves.
 */
export const inSteps = <T>(list: readonly T[], step: number) =>
  Array.from({ length: Math.ceil(list.length / step) }, (_, i) => list.slice(i * step, (i + 1) * step));
