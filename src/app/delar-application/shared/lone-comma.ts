/** Servers join the two parts of some values with a comma, and send only the comma if both parts are missing. */
export const loneComma = ',';
