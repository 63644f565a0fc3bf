import { maxLength, minLength, pattern, required, SchemaPath } from '@angular/forms/signals';

const message = 'Enter the 10 Digit Contact Number';

/** A rule for a form: a customer's phone number, which names the customer in places. */
export function tenDigits(contactNo: SchemaPath<string>) {
  required(contactNo, { message });
  minLength(contactNo, 10, { message });
  maxLength(contactNo, 10, { message });
}

/** A rule for a new company's name, which is its manager's too. Managers are sent with commas between them. */
export const noCommas = (name: SchemaPath<string>, when = () => true) =>
  pattern(name, /^[^,]*$/, { when, message: 'No commas, please' });

/** Why a customer can't be sent yet. */
export const customerProblem = (contactNo: string) => (contactNo.length === 10 ? 'Fill required field..' : message);
