const support = 'Please contact support team';

/**
 * Options for refusals in the student forms. A toast shows the server's reason, because the user can often correct the
 * entries. Without a reason, it refers to the support team.
 */
export const refusalOptions = { refusalMessages: { '': support }, showMessageAs: 'toast' } as const;
