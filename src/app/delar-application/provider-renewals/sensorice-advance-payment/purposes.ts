/** Maps each purpose of an advance payment to the server's key for it. The demo server uses this list too. */
export const purposes = { 'New cards': 'newcardpurchase', Renewals: 'renewal' };

export type Purpose = keyof typeof purposes;
