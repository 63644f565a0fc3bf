import {
  afterRenderEffect,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { FieldState, FormField, ValidationError } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { isPressing } from './press';

const errorMessages: Record<string, string> = {
  required: 'Please fill this in',
  email: 'Please enter a valid e-mail address',
  parse: 'Please complete this entry',
};

const getErrorMessage = ({ message, kind }: ValidationError) =>
  message ?? errorMessages[kind] ?? 'Please check this entry';

let instanceCount = 0;

/**
 * A form control with its label and, underneath, a hint or an error message. Errors don't appear until the user leaves
 * the control or submits the form. Any other projected elements, such as buttons, sit next to the control.
 */
@Component({
  selector: 'app-field',
  imports: [IonIcon],
  template: `
    <label [for]="id" [class.optional]="isOptional()">{{ label() }}</label>
    <div>
      <ng-content />
      @if (canRevealPassword()) {
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="isPasswordShown() ? 'Hide password' : 'Show password'"
          (click)="isPasswordShown.set(!isPasswordShown())"
        >
          <ion-icon [name]="isPasswordShown() ? 'eye-off-outline' : 'eye-outline'" aria-hidden="true" />
        </button>
      }
    </div>
    @if (problem() || hint()) {
      <p [id]="id + '-note'" [class.problem]="problem()">{{ problem() || hint() }}</p>
    }
  `,
  styleUrl: './field.component.css',
})
export class FieldComponent {
  readonly label = input.required<string>();
  readonly hint = input('');
  /** State of the projected control. Only needed if that control has no `formField` of its own. */
  readonly fieldState = input<FieldState<unknown>>();
  /** Marks the control as required. Only needed if the control isn't part of a form with validation rules. */
  readonly required = input(false);

  protected readonly id = `field-${++instanceCount}`;
  protected readonly isPasswordShown = signal(false);

  private readonly formField = contentChild(FormField);
  private readonly state = computed(() => this.fieldState() ?? this.formField()?.state());

  private readonly isPassword = computed(() => this.formField()?.element.getAttribute('type') === 'password');
  /**
   * The last password that the user typed in full. If the field contains anything else, we assume that at least part of
   * it came from the server.
   */
  private readonly typedPassword = signal('');
  /** Users can reveal a password that they've typed themselves, but not one that the server sent. */
  protected readonly canRevealPassword = computed(
    () => this.isPassword() && this.state()?.value() === this.typedPassword(),
  );
  /**
   * Whether the user may leave this field empty. If so, the theme adds "(optional)" to the label, but only in forms
   * that also have required fields.
   */
  protected readonly isOptional = computed(() => {
    const state = this.state();
    if (this.required()) return false;
    if (!state) return true;
    return !state.required() && !state.readonly() && !state.disabled();
  });
  /** Error from the browser's built-in validation, which runs when the user submits a form without `formRoot`. */
  private readonly browserError = signal('');
  private readonly errorMessage = computed(() => {
    if (this.browserError()) return this.browserError();
    const state = this.state();
    const error = state?.touched() ? state.errors()[0] : undefined;
    return error && getErrorMessage(error);
  });
  /**
   * The error message. We don't update it while a mouse button or finger is down: pressing a button blurs the field,
   * and a message that appeared at that moment would push the button away before the click registers.
   */
  protected readonly problem = linkedSignal<{ errorMessage?: string; isPressing: boolean }, string | undefined>({
    source: () => ({ errorMessage: this.errorMessage(), isPressing: isPressing() }),
    computation: ({ errorMessage, isPressing }, previous) => (isPressing ? previous?.value : errorMessage),
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect({
      write: () => {
        const control = host.querySelector<HTMLInputElement>('input, select, textarea');
        if (!control) return;
        control.id = this.id;
        // With `maxlength`, the browser would silently truncate a pasted number that's too long.
        control.removeAttribute('maxlength');
        control.required = this.required() || !!this.state()?.required();
        control.ariaInvalid = String(!!this.problem());
        if (this.problem() || this.hint()) control.setAttribute('aria-describedby', `${this.id}-note`);
        else control.removeAttribute('aria-describedby');
        if (this.isPassword()) control.type = this.canRevealPassword() && this.isPasswordShown() ? 'text' : 'password';
      },
    });
    // Listen in the capture phase, so that this runs before the form reads the new text.
    host.addEventListener('input', event => this.isPassword() && this.updateTypedPassword(event as InputEvent), {
      capture: true,
    });
    host.addEventListener('invalid', event => this.showBrowserError(event), { capture: true });
    for (const event of ['input', 'keydown', 'pointerdown'])
      host.addEventListener(event, () => this.browserError.set(''), { capture: true });
  }

  /**
   * Shows an error from the browser's built-in validation underneath the field instead of in the browser's own bubble.
   */
  private showBrowserError(event: Event) {
    event.preventDefault();
    const control = event.target as HTMLInputElement;
    const { badInput, valueMissing } = control.validity;
    if (badInput) this.browserError.set(errorMessages['parse']);
    else if (valueMissing) this.browserError.set(errorMessages['required']);
    else this.browserError.set(control.validationMessage);
    const firstInvalid = control.form?.querySelector(':invalid:not(fieldset)');
    if (control === firstInvalid) control.focus();
  }

  private updateTypedPassword({ target, data, inputType }: InputEvent) {
    const { value } = target as HTMLInputElement;
    // We're in the capture phase, so the form still has the previous value.
    const previousValue = this.state()?.value();
    const wasPreviousValueTyped = !previousValue || previousValue === this.typedPassword();
    // Undo can bring back the password that the server sent.
    const isUndo = inputType === 'historyUndo';
    // If the field contains nothing but the inserted text (`data`), the user has replaced the whole password.
    const hasReplacedAll = !value || value === data;
    const isTyped = hasReplacedAll || (wasPreviousValueTyped && !isUndo);
    if (isTyped) this.typedPassword.set(value);
  }
}
