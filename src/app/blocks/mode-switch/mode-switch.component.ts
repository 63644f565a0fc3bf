import { booleanAttribute, Component, input, output } from '@angular/core';
import { CountComponent } from '../count/count.component';

/**
 * Switches a page between its modes, or with `tabs` between what it shows; scrolls where there is no room for all.
 * Fits into a toolbar.
 */
@Component({
  selector: 'app-mode-switch',
  imports: [CountComponent],
  template: `
    @for (each of modes(); track each) {
      <button
        type="button"
        [attr.role]="tabs() ? 'tab' : 'radio'"
        [attr.aria-checked]="tabs() ? null : each === mode()"
        [attr.aria-selected]="tabs() ? each === mode() : null"
        [class.current]="each === mode()"
        [tabindex]="each === mode() ? 0 : -1"
        (click)="each === mode() ? again.emit() : modeChange.emit(each)"
        (keydown.arrowRight)="step($event, 1)"
        (keydown.arrowLeft)="step($event, -1)"
      >
        {{ each }}
        @if (counts()[each]; as count) {
          <app-count [of]="count" />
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
  /** It shows this one until its page has gone on to the next. */
  readonly mode = input.required<Mode>();
  readonly modeChange = output<Mode>();
  /** How much each of them shows, where that is known. */
  readonly counts = input<Partial<Record<Mode, string>>>({});
  readonly tabs = input(false, { transform: booleanAttribute });

  /** Somebody has pressed the current mode. */
  readonly again = output();

  protected step({ target }: Event, by: 1 | -1) {
    const modes = this.modes();
    const at = (modes.indexOf(this.mode()) + by + modes.length) % modes.length;
    this.modeChange.emit(modes[at]);
    ((target as HTMLElement).parentElement!.children[at] as HTMLElement).focus();
  }
}
