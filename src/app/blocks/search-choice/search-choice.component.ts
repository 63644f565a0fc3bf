/*
 * Lets the user narrow a list by typing and pick an entry by mouse or keyboard. `text` drives the
 * rest: `matches` filters by it, and `exact` looks for a choice with that very text. The held
 * choice belongs to the parent: picking one only shows its text and emits `chosen`. The parent
 * then has to pass it back as `value`, or leaving the field puts back the text of the value it
 * still holds.
 */
import { Component, computed, input, linkedSignal, output, signal } from '@angular/core';

/** More suggestions than anybody reads would only slow the typing. */
const shown = 50;

/**
 * Keeps the element ids apart when several of these fields are on one page, because the label and
 * the ARIA attributes refer to them.
 */
let count = 0;

/**
 * One choice out of very many, found by typing any part of its text. Left without a new choice, the field shows
 * again what holds.
 */
@Component({
  selector: 'app-search-choice',
  template: `
    <label [for]="id">{{ label() }}</label>
    <input
      #field
      type="search"
      role="combobox"
      autocomplete="off"
      aria-autocomplete="list"
      [id]="id"
      [attr.aria-expanded]="isOpen()"
      [attr.aria-controls]="id + '-list'"
      [attr.aria-activedescendant]="isOpen() && active() >= 0 ? id + '-' + active() : null"
      [placeholder]="placeholder()"
      [value]="text()"
      (focus)="open.set(true); field.select()"
      (click)="open.set(true)"
      (blur)="leave()"
      (input)="type(field.value)"
      (keydown)="steer($event)"
    />
    <ul role="listbox" [id]="id + '-list'" [attr.aria-label]="label()" [hidden]="!isOpen()">
      @for (choice of matches(); track $index) {
        <li
          role="option"
          [id]="id + '-' + $index"
          [attr.aria-selected]="$index === active()"
          (mousedown)="$event.preventDefault(); choose(choice)"
        >
          {{ textOf()(choice) }}
        </li>
      } @empty {
        <li class="none">{{ choices().length ? 'Nothing matches' : 'Nothing to choose from' }}</li>
      }
    </ul>
  `,
  styleUrl: './search-choice.component.css',
})
export class SearchChoiceComponent<T> {
  readonly label = input.required<string>();
  readonly placeholder = input('');
  readonly choices = input.required<readonly T[]>();
  readonly textOf = input<(choice: T) => string>(String);
  readonly value = input<T>();
  readonly chosen = output<T>();
  readonly typed = output<string>();

  protected readonly id = `search-choice-${++count}`;
  protected readonly open = signal(false);
  protected readonly text = linkedSignal(() => this.textOfValue());
  /**
   * Back to no highlighted row whenever the text changes, because the same index could then mean
   * another choice.
   */
  protected readonly active = linkedSignal<unknown, number>({ source: this.text, computation: () => -1 });

  /** A text that is a choice already needs no suggestions; the text of the held choice offers all others. */
  protected readonly isOpen = computed(() => this.open() && (this.text() === this.textOfValue() || !this.exact()));

  private readonly exact = computed(() => this.choices().find(choice => this.textOf()(choice) === this.text()));

  protected readonly matches = computed(() => {
    const part = this.text() === this.textOfValue() ? '' : plain(this.text());
    const found: T[] = [];
    for (const choice of this.choices()) {
      if (plain(this.textOf()(choice)).includes(part)) found.push(choice);
      if (found.length === shown) break;
    }
    return found;
  });

  private textOfValue() {
    const value = this.value();
    return value === undefined ? '' : this.textOf()(value);
  }

  protected type(text: string) {
    this.text.set(text);
    this.open.set(true);
    this.typed.emit(text);
  }

  protected choose(choice: T) {
    this.text.set(this.textOf()(choice));
    this.open.set(false);
    this.chosen.emit(choice);
  }

  protected leave() {
    this.open.set(false);
    // Without a held value there is nothing to go back to, so the typed text stays.
    if (this.value() !== undefined) this.text.set(this.textOfValue());
  }

  protected steer(event: KeyboardEvent) {
    const matches = this.matches();
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault();
      this.open.set(true);
      const step = event.key === 'ArrowDown' ? 1 : -1;
      // From -1, either arrow goes to row 0. With three matches, ArrowDown on row 2 stays there.
      // With none, the upper bound of -1 wins, so no row is highlighted.
      this.active.update(active => Math.min(Math.max(active + step, 0), matches.length - 1));
      document.getElementById(`${this.id}-${this.active()}`)?.scrollIntoView({ block: 'nearest' });
    } else if (event.key === 'Escape') {
      this.open.set(false);
    } else if (event.key === 'Enter') {
      // The highlighted row wins, then a choice whose full text was typed, then a sole match.
      // While nothing is highlighted, `matches[-1]` is `undefined`, so the next rule applies.
      const choice = matches[this.active()] ?? this.exact() ?? (matches.length === 1 ? matches[0] : undefined);
      if (choice !== undefined) this.choose(choice);
    }
  }
}

/**
 * Apply this to both sides of a comparison: "newy" then finds "New York".
 */
const plain = (text: string) => text.replaceAll(' ', '').toLowerCase();
