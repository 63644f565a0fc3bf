/** Options for texts of the server that the user sees unchanged. Maps each text to itself. */
export const showAsReceived = (...serverTexts: string[]): Record<string, string> =>
  Object.fromEntries(serverTexts.map(text => [text, text]));
