const contactSupportMessage = 'Please contact support team';

/**
 * Options for refusals in the student forms. A toast shows the server's reason, because the user can often correct the
 * entries. If the server sends no reason (the empty key), the toast refers to the support team.
 */
export const refusalOptions = { refusalMessages: { '': contactSupportMessage }, showMessageAs: 'toast' } as const;
