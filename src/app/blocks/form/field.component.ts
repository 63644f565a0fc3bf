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

const texts: Record<string, string> = {
  required: 'Please fill this in',
  email: 'Please enter a valid e-mail address',
  parse: 'Please complete this entry',
};

const textOf = ({ message, kind }: ValidationError) => message ?? texts[kind] ?? 'Please check this entry';

let count = 0;

/**
 * One control of any kind with its label, and beneath it a hint or, once it has been visited, what is wrong. The form
 * knows what may stay empty. What else stands inside goes beside the control, say a button.
 */
@Component({
  selector: 'app-field',
  imports: [IonIcon],
  template: `
    <label [for]="id" [class.optional]="isOptional()">{{ label() }}</label>
    <div>
      <ng-content />
      @if (canShow()) {
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="isShown() ? 'Hide password' : 'Show password'"
          (click)="isShown.set(!isShown())"
        >
          <ion-icon [name]="isShown() ? 'eye-off-outline' : 'eye-outline'" aria-hidden="true" />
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
  /** The state of a control that is not bound itself. */
  readonly of = input<FieldState<unknown>>();
  /** For a control outside a form's rules. */
  readonly required = input(false);

  protected readonly id = `field-${++count}`;
  protected readonly isShown = signal(false);

  private readonly bound = contentChild(FormField);
  private readonly state = computed(() => this.of() ?? this.bound()?.state());

  private readonly isPassword = computed(() => this.bound()?.element.getAttribute('type') === 'password');
  /** What the field held last when all of it had been entered here. */
  private readonly entered = signal('');
  /** A password that the server sent is nobody's to see. */
  protected readonly canShow = computed(() => this.isPassword() && this.state()?.value() === this.entered());
  /** The look tells it where other fields of the form are required. */
  protected readonly isOptional = computed(() => {
    const state = this.state();
    if (this.required()) return false;
    return !state || !(state.required() || state.readonly() || state.disabled());
  });
  /** What the browser finds wrong when a form without rules is sent. */
  private readonly complaint = signal('');
  private readonly found = computed(() => {
    if (this.complaint()) return this.complaint();
    const state = this.state();
    const error = state?.touched() ? state.errors()[0] : undefined;
    return error && textOf(error);
  });
  /** A press leaves the field. The button under it must not move away before the press is over. */
  protected readonly problem = linkedSignal<{ found?: string; waits: boolean }, string | undefined>({
    source: () => ({ found: this.found(), waits: isPressing() }),
    computation: ({ found, waits }, before) => (waits ? before?.value : found),
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect({
      write: () => {
        const control = host.querySelector<HTMLInputElement>('input, select, textarea');
        if (!control) return;
        control.id = this.id;
        // Whoever pastes too much is told; cut off in silence it would be another number.
        control.removeAttribute('maxlength');
        control.required = this.required() || !!this.state()?.required();
        control.ariaInvalid = String(!!this.problem());
        if (this.problem() || this.hint()) control.setAttribute('aria-describedby', `${this.id}-note`);
        else control.removeAttribute('aria-describedby');
        if (this.isPassword()) control.type = this.canShow() && this.isShown() ? 'text' : 'password';
      },
    });
    // On the way down, before the form reads the text.
    host.addEventListener('input', event => this.isPassword() && this.follow(event as InputEvent), { capture: true });
    host.addEventListener('invalid', event => this.complain(event), { capture: true });
    for (const attempt of ['input', 'keydown', 'pointerdown'])
      host.addEventListener(attempt, () => this.complaint.set(''), { capture: true });
  }

  /** The browser itself would do so in a bubble. */
  private complain(event: Event) {
    event.preventDefault();
    const control = event.target as HTMLInputElement;
    const { badInput, valueMissing } = control.validity;
    this.complaint.set(badInput ? texts['parse'] : valueMissing ? texts['required'] : control.validationMessage);
    if (control === control.form?.querySelector(':invalid:not(fieldset)')) control.focus();
  }

  private follow({ target, data, inputType }: InputEvent) {
    const { value } = target as HTMLInputElement;
    const before = this.state()?.value();
    // Undoing may bring back what the server sent.
    const isOwn = !value || value === data || ((!before || before === this.entered()) && inputType !== 'historyUndo');
    if (isOwn) this.entered.set(value);
  }
}
