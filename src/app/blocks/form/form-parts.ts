import { Directive, inject } from '@angular/core';
import { FormField, FormRoot } from '@angular/forms/signals';
import { FieldGroupComponent } from './field-group.component';
import { FieldComponent } from './field.component';
import { InputComponent } from './input.component';

// The compiler looks for them where the list below comes from.
export { FieldComponent, FieldGroupComponent, InputComponent };

/** Leads whoever sends a form with errors to the first of them. */
@Directive({ selector: 'form[formRoot]', host: { '(submit)': 'lead()' } })
export class FirstError {
  private readonly root = inject(FormRoot);

  protected lead() {
    this.root.fieldTree()().errorSummary()[0]?.fieldTree().focusBoundControl();
  }
}

/** Rests while its form is being sent. */
@Directive({ selector: 'ion-button[type=submit]:not([disabled])', host: { '[attr.disabled]': 'isSending() || null' } })
export class SubmitButton {
  private readonly root = inject(FormRoot, { optional: true });

  protected isSending() {
    return !!this.root?.fieldTree()().submitting();
  }
}

/** What a component with a form imports. */
export const formParts = [
  FieldComponent,
  FieldGroupComponent,
  FirstError,
  FormField,
  FormRoot,
  InputComponent,
  SubmitButton,
] as const;
