import { maxLength, minLength, required, SchemaPath } from '@angular/forms/signals';

const contactNoMessage = 'Enter the 10 Digit Contact Number';

export function requireTenDigits(contactNo: SchemaPath<string>) {
  required(contactNo, { message: contactNoMessage });
  minLength(contactNo, 10, { message: contactNoMessage });
  maxLength(contactNo, 10, { message: contactNoMessage });
}

/**
 * Picks the error message for an invalid customer form. An incomplete phone number comes first, then any other field.
 */
export const getCustomerFormError = (contactNo: string) =>
  contactNo.length === 10 ? 'Fill required field..' : contactNoMessage;
