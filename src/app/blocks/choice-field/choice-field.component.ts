import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  model,
  output,
  signal,
  Signal,
  viewChild,
} from '@angular/core';
import { FORM_FIELD, FormValueControl } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { hasValue } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { doubleClickTime } from '@app/services/second-clicks';
import { FieldComponent } from '../form/field.component';
import { findChoices } from './find-choices';
import { placeBeside } from './place-beside';

/** So many are seen at a glance, and a phone's keyboard would only cover them. */
const few = 8;

let count = 0;

/**
 * One choice out of few or very many, found by typing any part of its text. A text typed in full is chosen when the
 * field is left; any other gives way to what holds. An emptied field holds an empty text, or nothing where the choices
 * are no texts. Buttons inside stand beside it.
 */
@Component({
  selector: 'app-choice-field',
  imports: [FieldComponent, IonButton],
  template: `
    <app-field [label]="label()" [hint]="note()" [of]="field?.state()" [required]="required()">
      <input
        #control
        type="search"
        role="combobox"
        autocomplete="off"
        aria-autocomplete="list"
        [attr.aria-expanded]="isOpen()"
        [attr.aria-controls]="isOpen() ? id : null"
        [attr.inputmode]="all().length > few ? null : 'none'"
        [attr.aria-activedescendant]="isOpen() && active() >= 0 ? id + '-' + active() : null"
        [placeholder]="answer()?.loading() ? 'Loading …' : placeholder()"
        [disabled]="disabled()"
        [readOnly]="readonly()"
        [value]="text() ?? held()"
        (focus)="control.select()"
        (click)="open()"
        (blur)="leave()"
        (input)="type(control.value)"
        (keydown)="steer($event)"
      />
      @if (failed()) {
        <ion-button class="tool" fill="outline" (click)="answer()?.reload()">Try again</ion-button>
      }
      <ng-content />
    </app-field>
    @if (isOpen()) {
      <ul
        #list
        popover="manual"
        role="listbox"
        tabindex="-1"
        [id]="id"
        [attr.aria-label]="label()"
        [attr.aria-multiselectable]="many()"
        (mousedown)="$event.preventDefault()"
      >
        @for (choice of matches().shown; track choice) {
          <li
            role="option"
            [id]="id + '-' + $index"
            [class.active]="$index === active()"
            [attr.aria-selected]="isHeld(choice)"
            (mousedown)="choose(choice)"
          >
            {{ textOf()(choice) }}
          </li>
        }
        @if (rest(); as text) {
          <li role="option" aria-selected="false" aria-disabled="true">{{ text }}</li>
        }
      </ul>
    }
  `,
  styleUrl: './choice-field.component.css',
})
export class ChoiceFieldComponent<T, V extends T | readonly T[] | undefined> implements FormValueControl<
  V | undefined
> {
  protected readonly field = inject(FORM_FIELD, { self: true, optional: true });

  readonly label = input.required<string>();
  readonly hint = input('');
  readonly placeholder = input('');
  readonly choices = input.required<ServerResource<readonly T[]> | readonly T[]>();
  /** For choices that are records. */
  readonly textOf = input<(choice: T) => string>(String);
  /** The field that these choices depend on. When the user changes it, this one is emptied. */
  readonly dependsOn = input<() => { value: Signal<unknown>; dirty: Signal<boolean> }>();
  readonly value = model<V>();
  /** Several choices, held as a list. */
  readonly many = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly touch = output();
  /** Every change of the text, long before it may become a choice. */
  readonly typed = output<string>();

  protected readonly few = few;
  protected readonly id = `choices-${++count}`;
  private readonly control = viewChild.required<ElementRef<HTMLInputElement>>('control');
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');

  private readonly wantsList = signal(false);
  /** What is being typed; nothing while the field shows what holds. */
  protected readonly text = signal<string | undefined>(undefined);
  protected readonly active = signal(-1);
  /** When the Enter key has chosen, as long as no other key follows. */
  private enteredAt = -Infinity;

  protected readonly answer = computed(() => {
    const choices = this.choices();
    return 'reload' in choices ? choices : undefined;
  });
  /** A field that nobody can use needs no choices yet: what it waits for has another try of its own. */
  protected readonly failed = computed(() => !this.disabled() && !!this.answer()?.failed());
  /** A missing value, or a record that came without its name, can't be chosen. */
  protected readonly all = computed(() => {
    const choices = this.choices();
    return ('reload' in choices ? choices.value() : choices).filter(
      choice => hasValue(choice) && this.textOf()(choice),
    );
  });
  private readonly find = computed(() => findChoices(this.all(), this.textOf()));
  protected readonly matches = computed(() => this.find().like(this.text() ?? ''));

  /** A text that names the only match needs no suggestions. */
  protected readonly isOpen = computed(() => {
    const { shown } = this.matches();
    return this.wantsList() && !(shown.length === 1 && this.textOf()(shown[0]) === this.text());
  });

  private readonly heldTexts = computed(() => {
    const value = this.value() as T | T[] | undefined;
    return (hasValue(value) ? [value].flat() : []).map(choice => this.textOf()(choice as T));
  });
  protected readonly held = computed(() => this.heldTexts().join(', '));
  protected readonly isHeld = (choice: T) => this.heldTexts().includes(this.textOf()(choice));

  protected readonly note = computed(() => {
    const answer = this.answer();
    if (this.failed()) return 'The choices could not be loaded.';
    const isKnown = answer ? answer.loaded() && !answer.loading() : true;
    const isLost = (text: string) => this.find().named(text) === undefined;
    return isKnown && !this.readonly() && this.heldTexts().some(isLost)
      ? 'This is not one of the available choices.'
      : this.hint();
  });

  /** What stands beneath the suggestions, or in their place. */
  protected readonly rest = computed(() => {
    const { shown, more } = this.matches();
    if (more) return `${more} more: type to find them`;
    if (shown.length) return '';
    if (this.answer()?.loading()) return 'Loading …';
    return this.all().length ? 'Nothing matches' : 'Nothing to choose from';
  });

  constructor() {
    afterRenderEffect(onCleanup => {
      const list = this.list();
      if (!list) return;
      const leave = new AbortController();
      placeBeside(list.nativeElement, this.control().nativeElement, leave.signal);
      onCleanup(() => leave.abort());
    });

    let before: { parent: unknown; own: V | undefined } | undefined;
    effect(() => {
      const parent = this.dependsOn()?.();
      const now = { parent: parent?.value(), own: this.value() };
      // A record that is loaded into the form brings both; only the user changes one without the other.
      if (before && now.parent !== before.parent && now.own === before.own && parent?.dirty()) this.empty();
      before = now;
    });
  }

  focus() {
    this.control().nativeElement.focus();
  }

  protected open() {
    if (this.isOpen() || this.disabled() || this.readonly()) return;
    this.wantsList.set(true);
    this.active.set(this.matches().shown.findIndex(this.isHeld));
    this.showActive();
  }

  protected type(text: string) {
    this.text.set(text);
    this.wantsList.set(true);
    this.active.set(-1);
    if (!text && !this.many()) this.empty();
    this.typed.emit(text);
  }

  protected choose(choice: T) {
    this.text.set(undefined);
    if (!this.many()) {
      this.wantsList.set(false);
      return this.value.set(choice as V);
    }
    const held = (this.value() ?? []) as T[];
    const others = held.filter(each => this.textOf()(each) !== this.textOf()(choice));
    this.value.set((others.length < held.length ? others : [...held, choice]) as V);
  }

  protected leave() {
    this.chooseTyped();
    this.close();
    this.touch.emit();
  }

  protected steer(event: KeyboardEvent) {
    const { shown } = this.matches();
    if (event.key !== 'Enter') this.enteredAt = -Infinity;
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault();
      if (!this.isOpen()) return this.open();
      const step = event.key === 'ArrowDown' ? 1 : -1;
      this.active.update(active => Math.min(Math.max(active + step, 0), shown.length - 1));
      this.showActive();
    } else if (event.key === 'Escape') {
      // The browser would empty the field, and so take the choice back.
      event.preventDefault();
      if (!this.isOpen()) return;
      // It closes the list alone, not the popup around it.
      event.stopPropagation();
      this.close();
    } else if (event.key === 'Enter') {
      // Whoever has typed, or has a list before him, chooses; only then does the key send the form, unless it was hit twice.
      const isSecond = event.timeStamp - this.enteredAt < doubleClickTime;
      if (this.wantsList() || isSecond) event.preventDefault();
      if (isSecond) return;
      if (this.wantsList()) this.enteredAt = event.timeStamp;
      const choice = this.isOpen() ? (shown[this.active()] ?? (shown.length === 1 ? shown[0] : undefined)) : undefined;
      if (choice === undefined) this.chooseTyped();
      else this.choose(choice);
    }
  }

  private chooseTyped() {
    const choice = this.text() ? this.find().named(this.text()!) : undefined;
    if (choice !== undefined) this.choose(choice);
  }

  private close() {
    this.wantsList.set(false);
    this.text.set(undefined);
  }

  private empty() {
    const value = this.value();
    if (hasValue(value)) this.value.set((this.many() ? [] : typeof value === 'string' ? '' : undefined) as V);
  }

  private showActive() {
    setTimeout(() => document.getElementById(`${this.id}-${this.active()}`)?.scrollIntoView({ block: 'nearest' }));
  }
}
