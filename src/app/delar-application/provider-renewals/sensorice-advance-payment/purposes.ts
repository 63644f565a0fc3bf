/** The purposes of advance payments, with the server's keys. The demo server uses them, too. */
export const purposes = { 'New cards': 'newcardpurchase', Renewals: 'renewal' };

export type Purpose = keyof typeof purposes;
