const support = 'Please contact support team';

/** How the forms of a student speak of a refusal. The server's own reason comes first: the user can often mend it. */
export const unsaved = { refused: { '': support }, showAs: 'toast' } as const;
