import { Directive, effect, ElementRef, inject } from '@angular/core';
import {
  FormField,
  FormFieldBinding,
  FormRoot,
  provideSignalFormsConfig,
  ValidationError,
} from '@angular/forms/signals';

const texts: Record<string, string> = {
  required: 'Please fill this in',
  email: 'Please enter a valid e-mail address',
};

const textOf = (error?: ValidationError) => error && (error.message ?? texts[error.kind] ?? 'Please check this entry');

type Field = HTMLElement & {
  setFocus(): Promise<void>;
  label?: string;
  errorText?: string;
  labelPlacement?: string;
  fill?: string;
};

/** Gives every field of a form the same look, and shows its error next to it once it has been visited. */
@Directive({ selector: 'ion-input[formField], ion-select[formField], ion-textarea[formField]' })
export class FieldLook {
  constructor() {
    const element = inject<ElementRef<Field>>(ElementRef).nativeElement;
    const field = inject(FormField);
    element.labelPlacement = 'stacked';
    element.fill = 'outline';
    // What takes the focus is the input inside.
    element.focus = () => void element.setFocus();
    // A text that is not to be seen yet would take room all the same.
    effect(() => (element.errorText = field.state().touched() ? textOf(field.state().errors()[0]) : undefined));
  }
}

/** Leads whoever sends a form with errors to the first of them. */
@Directive({ selector: 'form[formRoot]', host: { '(submit)': 'lead()' } })
export class FirstError {
  private readonly root = inject(FormRoot);

  protected lead() {
    this.root.fieldTree()().errorSummary()[0]?.fieldTree().focusBoundControl();
  }
}

/** What a component with a form imports, beside Ionic's own controls. */
export const formParts = [FormField, FormRoot, FieldLook, FirstError] as const;

const isTouched = (field: FormFieldBinding) => field.state().touched();
const isWrong = (field: FormFieldBinding) => isTouched(field) && field.state().invalid();

/**
 * The classes by which Ionic's fields know that their error is to be shown. After each event Ionic takes its own
 * away and derives them anew from Angular's older ones, so both are needed.
 */
export const provideForms = () =>
  provideSignalFormsConfig({
    classes: { 'ion-invalid': isWrong, 'ng-invalid': isWrong, 'ion-touched': isTouched, 'ng-touched': isTouched },
  });
