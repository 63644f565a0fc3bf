import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
  Signal,
  viewChild,
} from '@angular/core';
import { FORM_FIELD, FormValueControl, transformedValue } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { hasValue } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { doubleClickTime } from '@app/services/second-clicks';
import { FieldComponent } from '../form/field.component';
import { createChoiceSearch } from './find-choices';
import { showListBeside } from './place-beside';

/** With this many choices or fewer, phones don't open the keyboard, because it would only cover the list. */
const maxWithoutKeyboard = 8;

let instanceCount = 0;

/**
 * An autocomplete field that copes with thousands of choices. Users find a choice by typing any part of its text. On
 * blur, we select the choice with the typed text, or the only match. Any other text is an error if the field has a
 * `formField`, and discarded otherwise. Clearing a single-choice field sets its value to an empty string, or to
 * `undefined` if the choices aren't strings.
 *
 * Projected buttons appear next to the field.
 */
@Component({
  selector: 'app-choice-field',
  imports: [FieldComponent, IonButton],
  template: `
    <app-field
      [label]="label()"
      [hint]="shownHint()"
      [fieldState]="field?.state()"
      [required]="required()"
      (mousedown)="discardPartialText($event.target)"
    >
      <input
        #control
        type="search"
        role="combobox"
        autocomplete="off"
        aria-autocomplete="list"
        [attr.aria-expanded]="isOpen()"
        [attr.aria-controls]="isOpen() ? id : null"
        [attr.inputmode]="availableChoices().length > maxWithoutKeyboard ? null : 'none'"
        [attr.aria-activedescendant]="isOpen() && activeIndex() >= 0 ? id + '-' + activeIndex() : null"
        [placeholder]="resource()?.loading() ? 'Loading …' : placeholder()"
        [disabled]="disabled()"
        [readOnly]="readonly()"
        [value]="typedText() ?? selectedText()"
        (focus)="control.select()"
        (click)="open()"
        (blur)="handleBlur()"
        (input)="handleInput(control.value)"
        (keydown)="handleKey($event)"
      />
      @if (failed()) {
        <!-- Don't let the click blur the field, because that would select or discard what the user has typed. -->
        <ion-button
          class="tool"
          fill="outline"
          (mousedown)="$event.preventDefault(); $event.stopPropagation()"
          (click)="resource()?.reload()"
        >
          Try again
        </ion-button>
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
        [attr.aria-multiselectable]="multiple()"
        (mousedown)="$event.preventDefault()"
      >
        @for (choice of matches().shown; track choice) {
          <li
            role="option"
            [id]="id + '-' + $index"
            [class.active]="$index === activeIndex()"
            [attr.aria-selected]="isSelected(choice)"
            (mousedown)="select(choice)"
          >
            {{ textOf()(choice) }}
          </li>
        }
        @if (listNote(); as text) {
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
  /** Returns the text to show for a choice. Needed if the choices are objects. */
  readonly textOf = input<(choice: T) => string>(String);
  /** The parent field that these choices depend on. When the user changes the parent, this field is cleared. */
  readonly dependsOn = input<() => { value: Signal<unknown>; dirty: Signal<boolean> }>();
  readonly value = model<V>();
  /** Whether the user can select several choices. If so, the value is an array. */
  readonly multiple = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly touch = output();
  /** Emits the text as the user types, even if it doesn't match a choice. */
  readonly typed = output<string>();

  protected readonly maxWithoutKeyboard = maxWithoutKeyboard;
  protected readonly id = `choices-${++instanceCount}`;
  private readonly control = viewChild.required<ElementRef<HTMLInputElement>>('control');
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');

  private readonly isListRequested = signal(false);
  /**
   * Whether the user left the field with a text that doesn't identify a choice. `transformedValue` reports this to the
   * form as an error. Otherwise, the form would send the previous choice. Resets when the value changes or the form is
   * reset.
   */
  private readonly isUnresolved = transformedValue(this.value, {
    parse: (isUnresolved: boolean) =>
      isUnresolved ? { error: { kind: 'parse', message: 'Please choose from the list' } } : {},
    format: () => false,
  });
  /**
   * The text that the user has typed; `undefined` while the field shows the selected choice. Discarded when
   * `isUnresolved` resets.
   */
  protected readonly typedText = linkedSignal<boolean, string | undefined>({
    source: this.isUnresolved,
    computation: (isUnresolved, previous) => (isUnresolved ? previous?.value : undefined),
  });
  /**
   * Index of the highlighted choice, or -1 if there's none. The arrow keys move the highlight, and Enter selects the
   * choice.
   */
  protected readonly activeIndex = signal(-1);
  /** Timestamp of the last Enter press that was meant for the list, not the form. Reset by any other key. */
  private lastSelectionByEnter = -Infinity;

  protected readonly resource = computed(() => {
    const choices = this.choices();
    return 'reload' in choices ? choices : undefined;
  });
  /**
   * Whether to tell the user that the choices failed to load. `false` while the field is disabled, because a form that
   * failed to load its own data already shows an error message with a "Try again" button.
   */
  protected readonly failed = computed(() => !this.disabled() && !!this.resource()?.failed());
  /** Leaves out choices without a text, because some servers send records without a name. */
  protected readonly availableChoices = computed(() => {
    const choices = this.choices();
    return ('reload' in choices ? choices.value() : choices).filter(
      choice => hasValue(choice) && this.textOf()(choice),
    );
  });
  private readonly choiceSearch = computed(() => createChoiceSearch(this.availableChoices(), this.textOf()));
  protected readonly matches = computed(() => this.choiceSearch().findMatches(this.typedText() ?? ''));

  /** Whether the list is visible. It closes once the user has typed the full text of the only match. */
  protected readonly isOpen = computed(() => {
    const { shown } = this.matches();
    const isOnlyMatchTyped = shown.length === 1 && this.textOf()(shown[0]) === this.typedText();
    return this.isListRequested() && !isOnlyMatchTyped;
  });

  private readonly selectedTexts = computed(() => {
    const value = this.value() as T | T[] | undefined;
    if (!hasValue(value)) return [];
    const selectedChoices = [value].flat() as T[];
    return selectedChoices.map(choice => this.textOf()(choice));
  });
  protected readonly selectedText = computed(() => this.selectedTexts().join(', '));
  protected readonly isSelected = (choice: T) => this.selectedTexts().includes(this.textOf()(choice));

  protected readonly shownHint = computed(() => {
    if (this.failed()) return 'The choices could not be loaded.';
    const resource = this.resource();
    const haveChoicesLoaded = !resource || (resource.loaded() && !resource.loading());
    if (!haveChoicesLoaded || this.readonly()) return this.hint();
    const isUnavailable = (text: string) => this.choiceSearch().findExact(text) === undefined;
    const hasUnavailableChoice = this.selectedTexts().some(isUnavailable);
    return hasUnavailableChoice ? 'This is not one of the available choices.' : this.hint();
  });

  /** Last line of the list: how many matches are hidden, or why there are none. */
  protected readonly listNote = computed(() => {
    const { shown, hiddenCount } = this.matches();
    if (hiddenCount) return `${hiddenCount} more: type to find them`;
    if (shown.length) return '';
    if (this.resource()?.loading()) return 'Loading …';
    return this.availableChoices().length ? 'Nothing matches' : 'Nothing to choose from';
  });

  constructor() {
    afterRenderEffect(onCleanup => {
      const list = this.list();
      if (!list) return;
      const closed = new AbortController();
      showListBeside(list.nativeElement, this.control().nativeElement, closed.signal);
      onCleanup(() => closed.abort());
    });
    this.clearWhenParentChanges();
    // The choices may have loaded after the user left the field.
    effect(() => this.isUnresolved() && this.selectTypedChoice());
  }

  private clearWhenParentChanges() {
    let previousValues: { parentValue: unknown; isParentDirty?: boolean; value: V | undefined } | undefined;
    effect(() => {
      const parent = this.dependsOn()?.();
      const values = { parentValue: parent?.value(), isParentDirty: parent?.dirty(), value: this.value() };
      // Only clear this field if the parent changed on its own. Loading a record into the form changes both values at
      // once.
      const hasOnlyParentChanged =
        previousValues && values.parentValue !== previousValues.parentValue && values.value === previousValues.value;
      if (hasOnlyParentChanged && parent?.dirty()) {
        // Discard a text that was typed for the parent's previous choice. If the user hadn't made one, they may have
        // typed ahead while the parent's choices were loading.
        if (previousValues?.isParentDirty && hasValue(previousValues.parentValue)) this.isUnresolved.set(false);
        this.clear();
      }
      previousValues = values;
    });
  }

  focus() {
    this.control().nativeElement.focus();
  }

  protected open() {
    if (this.isOpen() || this.disabled() || this.readonly()) return;
    this.isListRequested.set(true);
    this.activeIndex.set(this.matches().shown.findIndex(this.isSelected));
    this.scrollToActive();
  }

  protected handleInput(text: string) {
    this.isUnresolved.set(false);
    this.typedText.set(text);
    this.isListRequested.set(true);
    this.activeIndex.set(-1);
    if (!text && !this.multiple()) this.clear();
    this.typed.emit(text);
  }

  /** Selects a choice. With `multiple`, selecting it again deselects it. */
  protected select(choice: T) {
    this.discardTypedText();
    if (!this.multiple()) {
      this.isListRequested.set(false);
      return this.value.set(choice as V);
    }
    const selectedChoices = (this.value() ?? []) as T[];
    const otherChoices = selectedChoices.filter(other => this.textOf()(other) !== this.textOf()(choice));
    const wasSelected = otherChoices.length < selectedChoices.length;
    this.value.set((wasSelected ? otherChoices : [...selectedChoices, choice]) as V);
  }

  /**
   * Keeps the blur from selecting the only match if the user clicks a projected button, such as "New". They wouldn't
   * add a choice if that match was the right one.
   */
  protected discardPartialText(pressedElement: EventTarget | null) {
    const isButtonPressed = !!(pressedElement as Element).closest('ion-button');
    const isExactMatch = this.choiceSearch().findExact(this.typedText() ?? '') !== undefined;
    if (isButtonPressed && !isExactMatch) this.discardTypedText();
  }

  protected handleBlur() {
    this.selectTypedChoice();
    const hasOtherText = !!this.typedText()?.trim() && this.typedText() !== this.selectedText();
    if (this.field && hasOtherText) this.isUnresolved.set(true);
    else this.discardTypedText();
    this.isListRequested.set(false);
    this.touch.emit();
  }

  protected handleKey(event: KeyboardEvent) {
    if (event.key !== 'Enter') this.lastSelectionByEnter = -Infinity;
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') this.handleArrow(event);
    else if (event.key === 'Escape') this.handleEscape(event);
    else if (event.key === 'Enter') this.handleEnter(event);
  }

  private handleArrow(event: KeyboardEvent) {
    event.preventDefault();
    if (!this.isOpen()) return this.open();
    const step = event.key === 'ArrowDown' ? 1 : -1;
    const lastIndex = this.matches().shown.length - 1;
    this.activeIndex.update(index => Math.min(Math.max(index + step, 0), lastIndex));
    this.scrollToActive();
  }

  private handleEscape(event: KeyboardEvent) {
    // Some browsers clear a search field on Escape, which would also clear the selected choice.
    event.preventDefault();
    if (!this.isOpen()) return;
    // Close only the list, not the popup that contains the field.
    event.stopPropagation();
    this.close();
  }

  /**
   * While the user is picking a choice, Enter selects it instead of submitting the form. The second half of a double
   * press is ignored, because it would submit the form by accident.
   */
  private handleEnter(event: KeyboardEvent) {
    const isDoublePress = event.timeStamp - this.lastSelectionByEnter < doubleClickTime;
    const mustNotSubmit = this.isListRequested() || isDoublePress;
    if (mustNotSubmit) event.preventDefault();
    if (isDoublePress) return;
    if (this.isListRequested()) this.lastSelectionByEnter = event.timeStamp;
    const choice = this.isOpen() ? this.findActiveChoice() : undefined;
    if (choice === undefined) this.selectTypedChoice();
    else this.select(choice);
  }

  /** Returns the highlighted choice, or the only match if none is highlighted. */
  private findActiveChoice() {
    return this.matches().shown[this.activeIndex()] ?? this.findOnlyMatch();
  }

  private findOnlyMatch() {
    const { shown } = this.matches();
    return shown.length === 1 ? shown[0] : undefined;
  }

  private selectTypedChoice() {
    // A space matches every choice. If there's only one choice, it would select that one.
    const typedText = this.typedText()?.trim();
    const choice = typedText ? (this.choiceSearch().findExact(typedText) ?? this.findOnlyMatch()) : undefined;
    if (choice === undefined) return;
    // With `multiple`, `select` would deselect a choice that is already selected.
    if (this.multiple() && this.isSelected(choice)) this.discardTypedText();
    else this.select(choice);
  }

  private close() {
    this.isListRequested.set(false);
    this.discardTypedText();
  }

  private discardTypedText() {
    this.isUnresolved.set(false);
    this.typedText.set(undefined);
  }

  private clear() {
    const value = this.value();
    if (!hasValue(value)) return;
    const emptyChoice = typeof value === 'string' ? '' : undefined;
    this.value.set((this.multiple() ? [] : emptyChoice) as V);
  }

  private scrollToActive() {
    setTimeout(() => document.getElementById(`${this.id}-${this.activeIndex()}`)?.scrollIntoView({ block: 'nearest' }));
  }
}
