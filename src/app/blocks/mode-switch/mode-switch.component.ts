import { booleanAttribute, Component, input, output } from '@angular/core';
import { CountComponent } from '../count/count.component';

/**
 * Lets the user switch between the modes of a page, or between tabs if `tabs` is set. If the buttons don't fit on one
 * line, they scroll on phones and wrap on larger screens.
 */
@Component({
  selector: 'app-mode-switch',
  imports: [CountComponent],
  template: `
    @for (option of modes(); track option) {
      <button
        type="button"
        [attr.role]="tabs() ? 'tab' : 'radio'"
        [attr.aria-checked]="tabs() ? null : option === mode()"
        [attr.aria-selected]="tabs() ? option === mode() : null"
        [class.current]="option === mode()"
        [tabindex]="option === mode() ? 0 : -1"
        (click)="option === mode() ? again.emit() : modeChange.emit(option)"
        (keydown.arrowRight)="selectAdjacentMode($event, 1)"
        (keydown.arrowLeft)="selectAdjacentMode($event, -1)"
      >
        {{ option }}
        @if (counts()[option]; as count) {
          <app-count [value]="count" />
        }
      </button>
    }
  `,
  host: { '[attr.role]': "tabs() ? 'tablist' : 'radiogroup'", '[attr.aria-label]': 'label()' },
  styleUrl: './mode-switch.component.css',
})
export class ModeSwitchComponent<Mode extends string> {
  readonly label = input.required<string>();
  readonly modes = input.required<readonly Mode[]>();
  /** The current mode. Choosing another one only emits `modeChange`. It's up to the page to update this input. */
  readonly mode = input.required<Mode>();
  readonly modeChange = output<Mode>();
  /** Counts to show next to the modes. */
  readonly counts = input<Partial<Record<Mode, string>>>({});
  readonly tabs = input(false, { transform: booleanAttribute });

  /** Emits when the user clicks the current mode. */
  readonly again = output();

  /** Moves to the next or previous mode when the user presses an arrow key, wrapping around at the ends. */
  protected selectAdjacentMode({ target }: Event, direction: 1 | -1) {
    const modes = this.modes();
    const nextIndex = (modes.indexOf(this.mode()) + direction + modes.length) % modes.length;
    this.modeChange.emit(modes[nextIndex]);
    ((target as HTMLElement).parentElement!.children[nextIndex] as HTMLElement).focus();
  }
}
