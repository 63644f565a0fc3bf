import { maxLength, minLength, required, SchemaPath } from '@angular/forms/signals';

const message = 'Enter the 10 Digit Contact Number';

/** Form rule for a customer's phone number, which must have 10 digits. */
export function requireTenDigits(contactNo: SchemaPath<string>) {
  required(contactNo, { message });
  minLength(contactNo, 10, { message });
  maxLength(contactNo, 10, { message });
}

/** Returns the message for a customer form with invalid entries. */
export const getCustomerFormError = (contactNo: string) =>
  contactNo.length === 10 ? 'Fill required field..' : message;
