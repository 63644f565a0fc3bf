/** Servers send a single comma for some missing values. The app must treat it like an empty string. */
export const missingValue = ',';
