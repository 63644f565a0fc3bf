/** What the provider is paid in advance for, in the servers' words. The demo server reads them too. */
export const purposes = { 'New cards': 'newcardpurchase', Renewals: 'renewal' };

export type Purpose = keyof typeof purposes;
