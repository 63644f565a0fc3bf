/** Maps each server text to itself. Use this in `successResponse` or `refusalMessages` to show the texts unchanged. */
export const showAsReceived = (...serverTexts: string[]): Record<string, string> =>
  Object.fromEntries(serverTexts.map(text => [text, text]));
