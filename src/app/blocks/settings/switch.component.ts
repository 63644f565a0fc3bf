import { booleanAttribute, Component, input } from '@angular/core';

/**
 * A setting that can be switched on or off. The switch moves as soon as the user taps it, and returns to the value of
 * `on` if the change is cancelled or refused.
 */
@Component({
  selector: 'app-switch',
  template: `
    <label>
      {{ label() }}
      <input
        #box
        type="checkbox"
        [attr.role]="checkbox() ? null : 'switch'"
        [checked]="on()"
        [disabled]="disabled()"
        (change)="save(box)"
      />
    </label>
    <ng-content />
  `,
  styleUrl: './switch.component.css',
})
export class SwitchComponent {
  readonly label = input.required<string>();
  readonly on = input.required<boolean>();
  /** Saves the change. By the time the returned promise resolves, `on` must be up to date. */
  readonly change = input.required<(on: boolean) => unknown>();
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Shows a tick box instead of a switch. */
  readonly checkbox = input(false, { transform: booleanAttribute });

  protected async save(box: HTMLInputElement) {
    await this.change()(box.checked);
    box.checked = this.on();
  }
}
