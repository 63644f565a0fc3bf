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

// The Angular compiler imports the components of `formParts` from this file, so it has to export them.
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
 * Blocks a form while it is submitted, because changes would be lost, and while its record loads. Afterwards it
 * restores the focus: after a refusal to the last field, after a success to the first field for the next record.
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
  /** How the user last used the form; `undefined` if not at all. Reset when the element gets another form. */
  protected readonly lastInput = linkedSignal<unknown, 'key' | 'pointer' | undefined>({
    source: () => this.root.fieldTree(),
    computation: () => undefined,
  });
  /** Whether the current field was focused by the app, for example when a popup opened, and not by the user. */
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
      // A form on a page is cleared after a success. A popup closes instead.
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

  /** Shows no error if the user leaves an empty field that the app had focused, unless a date is incomplete. */
  protected handleBlur() {
    const isIncomplete = this.state()
      .errorSummary()
      .some(({ kind }) => kind === 'parse');
    if (this.isFocusedByApp && !this.state().dirty() && !isIncomplete) this.hideErrors();
    this.isFocusedByApp = false;
  }

  /** Submitting the form shows the errors of all fields, so `handleBlur` must not hide them. */
  protected handleSubmit() {
    this.isFocusedByApp = false;
  }

  /** Focuses the last used field after a refusal, so that the user can correct the entries. */
  private async focusLastField() {
    // On phones, the keyboard would open and cover the page.
    if (phoneLayout.matches) return;
    await this.dialogs.alertClosed;
    // Don't take the focus from a control that the page has focused in the meantime.
    const isControlFocused = document.activeElement?.matches(
      'input, select, textarea, button, ion-button:not([type=submit])',
    );
    if (!isControlFocused) this.lastField?.focus({ preventScroll: true });
  }

  /** Focuses the first field after a success, so that keyboard users can enter the next record. */
  private async focusFormForNextRecord() {
    if (phoneLayout.matches) return;
    await this.dialogs.alertClosed;
    const focused = document.activeElement;
    const canMoveFocus = focused === document.body || this.form.contains(focused);
    if (this.lastInput() !== 'key' || !canMoveFocus) return;
    const collapsedHeading = this.form.closest('details:not([open])')?.querySelector('summary');
    if (collapsedHeading) collapsedHeading.focus();
    else focusFirstField(this.form);
    // Moving the focus has marked the last field as touched.
    this.hideErrors();
    this.isFocusedByApp = true;
  }

  /** Hides the errors until the user has left a field or submitted the form again. */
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

  /** For searches, reports and logins, which save nothing. */
  readonly ignoreUnsaved = input(false, { transform: booleanAttribute });

  constructor() {
    const state = () => this.root.fieldTree()();
    // In an array, because JSON.stringify(undefined) returns no string.
    const serializeEntries = () => JSON.stringify([state().value()]);
    let savedEntries: string | undefined;
    afterRenderEffect(() => {
      const isLoading = state().disabled();
      // An empty date field makes the form dirty as soon as it is shown, so the first entries always count as saved.
      const hasUserChanged = state().dirty() && savedEntries !== undefined;
      if (!isLoading && !hasUserChanged) savedEntries = serializeEntries();
    });
    guardUnsavedChanges({
      hasUnsavedChanges: () => !this.ignoreUnsaved() && state().dirty() && serializeEntries() !== savedEntries,
      isSending: () => !this.ignoreUnsaved() && state().submitting(),
    });
  }
}

/** Disables a submit button while its form is submitted. */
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

/** Imports for components with a form. */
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
