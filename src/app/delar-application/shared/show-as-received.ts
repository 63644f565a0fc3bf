/** Returns options that show the given texts of the server unchanged. They map each text to itself. */
export const showAsReceived = (...serverTexts: string[]): Record<string, string> =>
  Object.fromEntries(serverTexts.map(text => [text, text]));
