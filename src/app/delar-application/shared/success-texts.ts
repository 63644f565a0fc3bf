/** For requests with several success texts. Accepts each of them, and shows it to the user unchanged. */
export const anyOfTexts = (...successTexts: string[]): Record<string, string> =>
  Object.fromEntries(successTexts.map(text => [text, text]));
