/** Shows these texts of the server to the user unchanged. For options that map each text to a message. */
export const showAsReceived = (...serverTexts: string[]): Record<string, string> =>
  Object.fromEntries(serverTexts.map(text => [text, text]));
