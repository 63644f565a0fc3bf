const contactSupportMessage = 'Please contact support team';

/**
 * How most student forms report refusals. A toast shows the server's reason, because users can often correct the entry
 * themselves. If there's no reason (the empty key), the toast refers them to the support team.
 */
export const refusalOptions = { refusalMessages: { '': contactSupportMessage }, showMessageAs: 'toast' } as const;
