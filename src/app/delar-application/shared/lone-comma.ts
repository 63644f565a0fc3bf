/** Some servers send a single comma in place of a missing value. */
export const loneComma = ',';
