import { booleanAttribute, Component, input, output } from '@angular/core';
import { CountComponent } from '../count/count.component';

/** Switches a page between a few modes, or with `tabs` between different contents. Scrolls if it is too wide. */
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
  /** The current mode. A click only emits `modeChange`, and the page then sets the new mode. */
  readonly mode = input.required<Mode>();
  readonly modeChange = output<Mode>();
  /** Numbers that are shown beside the modes. */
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
