/** For options with messages to the user: shows nothing. */
export const noMessage = '';
