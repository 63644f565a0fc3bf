/** Builds a message table for `successResponse` or `refusalMessages` that shows the given server texts unchanged. */
export const showAsReceived = (...serverTexts: string[]): Record<string, string> =>
  Object.fromEntries(serverTexts.map(text => [text, text]));
