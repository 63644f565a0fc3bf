/**
 * Splits a long list into parts. If each part has an element of its own with `content-visibility: auto`, browsers skip
 * whole parts while scrolling. The same style on every single row would cost more time than it saves.
 */
export const splitIntoParts = <T>(list: readonly T[], partLength: number) =>
  Array.from({ length: Math.ceil(list.length / partLength) }, (_, i) =>
    list.slice(i * partLength, (i + 1) * partLength),
  );
