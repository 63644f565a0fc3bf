/**
 * Splits a long list into parts. If you wrap each part in an element with `content-visibility: auto`, browsers can skip
 * whole parts while scrolling. Setting this style on every single row can cost more time than it saves.
 */
export const splitIntoParts = <T>(list: readonly T[], partLength: number) =>
  Array.from({ length: Math.ceil(list.length / partLength) }, (_, i) =>
    list.slice(i * partLength, (i + 1) * partLength),
  );
