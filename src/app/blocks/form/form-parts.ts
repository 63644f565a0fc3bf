import {
  afterRenderEffect,
  booleanAttribute,
  Directive,
  ElementRef,
  inject,
  input,
  linkedSignal,
  untracked,
} from '@angular/core';
import { FormField, FormRoot } from '@angular/forms/signals';
import { Dialogs } from '@app/services/dialogs';
import { phoneLayout } from '@app/services/phone/device';
import { focusFirstField } from '../overlays';
import { guardUnsavedChanges } from '../unsaved-page-changes';
import { Popup } from '../popup/popup';
import { FieldGroupComponent } from './field-group.component';
import { FieldComponent } from './field.component';
import { InputComponent } from './input.component';

// The Angular compiler imports the components in `formParts` from this file, so we have to re-export them.
export { FieldComponent, FieldGroupComponent, InputComponent };

/** Focuses the first invalid field when the user submits a form with errors. */
@Directive({ selector: 'form[formRoot]', host: { '(submit)': 'focusFirstError()' } })
export class FocusFirstError {
  private readonly root = inject(FormRoot);

  protected focusFirstError() {
    this.root.fieldTree()().errorSummary()[0]?.fieldTree().focusBoundControl();
  }
}

/**
 * Blocks a form until its data has loaded. Also blocks it during submission, because any edits made then could be lost.
 *
 * A blocked form loses the focus. After a submission, we put it back on the last used field. If the form was cleared
 * for the next record, we focus the first field instead, but only for keyboard users. On phones, we do neither.
 */
@Directive({
  selector: 'form[formRoot]',
  host: {
    '[inert]': 'isBlocked()',
    '(focusin)': 'handleFocus($event.target)',
    '(focusout)': 'handleBlur()',
    '(submit)': 'handleSubmit()',
    '(keydown)': 'lastInput.set("key")',
    '(pointerdown)': 'lastInput.set("pointer")',
  },
})
export class FormBlocker {
  private readonly dialogs = inject(Dialogs);
  private readonly form = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly popup = inject(Popup, { optional: true });
  private readonly root = inject(FormRoot);
  private lastField?: HTMLElement;
  /**
   * How the user last interacted with the form, or `undefined` if they haven't yet. Resets when the element gets a
   * different form.
   */
  protected readonly lastInput = linkedSignal<unknown, 'key' | 'pointer' | undefined>({
    source: () => this.root.fieldTree(),
    computation: () => undefined,
  });
  /**
   * Whether the current field was apparently focused by the app rather than the user, for example when a popup opened.
   */
  private isFocusedByApp = false;

  constructor() {
    let submittedEntries: unknown;
    afterRenderEffect(() => {
      const isSubmitting = this.state().submitting();
      const entries = untracked(() => this.state().value());
      if (isSubmitting) {
        submittedEntries = entries;
        return;
      }
      const hasJustBeenSubmitted = !!submittedEntries;
      if (!hasJustBeenSubmitted) return;
      // After a successful submission, a form on a page is often cleared for the next record, whereas a popup usually
      // closes.
      const isCleared = !this.popup && entries !== submittedEntries;
      submittedEntries = undefined;
      void (isCleared ? this.focusFormForNextRecord() : this.focusLastField());
    });
  }

  protected isBlocked() {
    return this.state().submitting() || this.state().disabled();
  }

  protected handleFocus(target: EventTarget | null) {
    if (target instanceof HTMLElement && target.matches('input, select, textarea')) this.lastField = target;
    this.isFocusedByApp = !this.lastInput() && !this.state().touched();
  }

  /**
   * If the app focused an empty field and the user simply leaves it, don't show an error, unless the form contains a
   * half-typed date or time.
   */
  protected handleBlur() {
    const isIncomplete = this.state()
      .errorSummary()
      .some(({ kind }) => kind === 'parse');
    if (this.isFocusedByApp && !this.state().dirty() && !isIncomplete) this.hideErrors();
    this.isFocusedByApp = false;
  }

  /** Submitting the form reveals the errors of all fields, so make sure that `handleBlur` doesn't hide them again. */
  protected handleSubmit() {
    this.isFocusedByApp = false;
  }

  /**
   * Moves the focus back to the last used field, for example so that the user can correct their entries after a failed
   * submission.
   */
  private async focusLastField() {
    // On phones, the keyboard would open and cover the page.
    if (phoneLayout.matches) return;
    await this.dialogs.alertClosed;
    // Don't steal the focus if the page has moved it to another control in the meantime.
    const isControlFocused = document.activeElement?.matches(
      'input, select, textarea, button, ion-button:not([type=submit])',
    );
    if (!isControlFocused) this.lastField?.focus({ preventScroll: true });
  }

  /**
   * Focuses the first field after a successful submission, so that keyboard users can go straight on to the next
   * record.
   */
  private async focusFormForNextRecord() {
    if (phoneLayout.matches) return;
    await this.dialogs.alertClosed;
    const focused = document.activeElement;
    const canMoveFocus = focused === document.body || this.form.contains(focused);
    if (this.lastInput() !== 'key' || !canMoveFocus) return;
    const collapsedHeading = this.form.closest('details:not([open])')?.querySelector('summary');
    if (collapsedHeading) collapsedHeading.focus();
    else focusFirstField(this.form);
    // Moving the focus marked the previous field as touched, which would reveal its error.
    this.hideErrors();
    this.isFocusedByApp = true;
  }

  /** Hides all errors until the user leaves a field or submits the form again. */
  private hideErrors() {
    this.state().reset();
  }

  private state() {
    return this.root.fieldTree()();
  }
}

/** Asks for confirmation before the user leaves a form with unsaved entries. */
@Directive({ selector: 'form[formRoot]' })
export class UnsavedFormGuard {
  private readonly root = inject(FormRoot);

  /** Opts out of the confirmation prompt, for example for searches, reports and logins, which don't save anything. */
  readonly ignoreUnsaved = input(false, { transform: booleanAttribute });

  constructor() {
    const state = () => this.root.fieldTree()();
    // Wrap the value in an array, because `JSON.stringify(undefined)` doesn't return a string.
    const serializeEntries = () => JSON.stringify([state().value()]);
    let savedEntries: string | undefined;
    afterRenderEffect(() => {
      const isLoading = state().disabled();
      // An empty date field makes the form dirty as soon as it renders, so we always treat the first entries as saved.
      const hasUserChanged = state().dirty() && savedEntries !== undefined;
      if (!isLoading && !hasUserChanged) savedEntries = serializeEntries();
    });
    guardUnsavedChanges({
      hasUnsavedChanges: () => !this.ignoreUnsaved() && state().dirty() && serializeEntries() !== savedEntries,
      isSending: () => !this.ignoreUnsaved() && state().submitting(),
    });
  }
}

/**
 * Disables a submit button while its form is being submitted, unless the button has a `disabled` binding of its own.
 */
@Directive({
  selector: 'ion-button[type=submit]:not([disabled])',
  host: { '[attr.disabled]': 'isSubmitting() || null' },
})
export class SubmitButton {
  private readonly root = inject(FormRoot, { optional: true });

  protected isSubmitting() {
    return !!this.root?.fieldTree()().submitting();
  }
}

/** Add these to the `imports` of any component that contains a form with `formRoot`. */
export const formParts = [
  FieldComponent,
  FieldGroupComponent,
  FocusFirstError,
  FormField,
  FormRoot,
  UnsavedFormGuard,
  InputComponent,
  FormBlocker,
  SubmitButton,
] as const;
