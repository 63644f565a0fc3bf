/**
 * Some values consist of two parts that the server joins with a comma. If both parts are missing, only the comma is
 * left.
 */
export const loneComma = ',';
