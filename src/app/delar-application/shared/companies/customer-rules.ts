import { maxLength, minLength, required, SchemaPath } from '@angular/forms/signals';

const contactNoMessage = 'Enter the 10 Digit Contact Number';

/** Form rule for a customer's phone number, which must have 10 digits. */
export function requireTenDigits(contactNo: SchemaPath<string>) {
  required(contactNo, { message: contactNoMessage });
  minLength(contactNo, 10, { message: contactNoMessage });
  maxLength(contactNo, 10, { message: contactNoMessage });
}

/** Returns the message for a customer form with invalid entries: about the phone number, unless it is complete. */
export const getCustomerFormError = (contactNo: string) =>
  contactNo.length === 10 ? 'Fill required field..' : contactNoMessage;
