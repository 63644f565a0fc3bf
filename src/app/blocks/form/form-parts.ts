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

/**
 * Lets nobody change a form while it is being sent, since that would be lost, or waits for its record. After a refusal
 * the cursor is where it was, and after a yes where the next record begins.
 */
@Directive({
  selector: 'form[formRoot]',
  host: {
    '[inert]': 'rests()',
    '(focusin)': 'note($event.target)',
    '(focusout)': 'forgive()',
    '(submit)': 'judge()',
    '(keydown)': 'use("key")',
    '(pointerdown)': 'use("pointer")',
  },
})
export class RestingForm {
  private readonly dialogs = inject(Dialogs);
  private readonly form = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly popup = inject(Popup, { optional: true });
  private readonly root = inject(FormRoot);
  private left?: HTMLElement;
  /** Another form may take this one's place, and nobody has used that yet. */
  private readonly used = linkedSignal<unknown, 'key' | 'pointer' | undefined>({
    source: () => this.root.fieldTree(),
    computation: () => undefined,
  });
  /** Whether the app has put the cursor into the field, as in a popup that opens. */
  private isLed = false;

  constructor() {
    let sent: unknown;
    afterRenderEffect(() => {
      const isSending = this.state().submitting();
      const entries = untracked(() => this.state().value());
      if (isSending) sent = entries;
      // What was taken is gone from a page's form. A popup goes with it.
      else if (sent) void this.goBack(!this.popup && entries !== sent);
      if (!isSending) sent = undefined;
    });
  }

  protected rests() {
    return this.state().submitting() || this.state().disabled();
  }

  protected note(target: EventTarget | null) {
    if (target instanceof HTMLElement && target.matches('input, select, textarea')) this.left = target;
    this.isLed = !this.used() && !this.state().touched();
  }

  /** Whoever leaves a field empty that he has not chosen himself has made no mistake yet. Half a date is one. */
  protected forgive() {
    const isHalfTyped = this.state()
      .errorSummary()
      .some(({ kind }) => kind === 'parse');
    if (this.isLed && !this.state().dirty() && !isHalfTyped) this.state().reset();
    this.isLed = false;
  }

  /** Whoever sends the form hears of all that is missing. */
  protected judge() {
    this.isLed = false;
  }

  protected use(means: 'key' | 'pointer') {
    this.used.set(means);
  }

  /** A phone's keyboard would cover what the page says. */
  private async goBack(isTaken: boolean) {
    if (phoneLayout.matches) return;
    await this.dialogs.messageClosed;
    const at = document.activeElement;
    if (isTaken && this.used() === 'key' && (at === document.body || this.form.contains(at))) {
      const folded = this.form.closest('details:not([open])')?.querySelector('summary');
      if (folded) folded.focus();
      else focusFirstField(this.form);
      // The field that was left has nothing to complain of yet.
      this.state().reset();
      this.isLed = true;
    } else if (!isTaken && !at?.matches('input, select, textarea, button, ion-button:not([type=submit])')) {
      // What was asked for may have come into view.
      this.left?.focus({ preventScroll: true });
    }
  }

  private state() {
    return this.root.fieldTree()();
  }
}

/** Has people asked before they leave what they have typed. */
@Directive({ selector: 'form[formRoot]' })
export class HeldForm {
  private readonly root = inject(FormRoot);

  /** For searches, reports and logins, which store nothing: they are left without a question. */
  readonly ignoreUnsaved = input(false, { transform: booleanAttribute });

  constructor() {
    const state = () => this.root.fieldTree()();
    // A choice may hold nothing, for which alone there is no JSON text.
    const entries = () => JSON.stringify([state().value()]);
    let before: string | undefined;
    afterRenderEffect(() => {
      const isWaiting = state().disabled();
      // An empty date field reports a change as soon as it is shown.
      const isTyped = state().dirty() && before !== undefined;
      if (!isWaiting && !isTyped) before = entries();
    });
    guardUnsavedChanges({
      hasUnsavedChanges: () => !this.ignoreUnsaved() && state().dirty() && entries() !== before,
      isSending: () => !this.ignoreUnsaved() && state().submitting(),
    });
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
  HeldForm,
  InputComponent,
  RestingForm,
  SubmitButton,
] as const;
