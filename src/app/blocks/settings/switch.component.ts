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
  /**
   * Called with the new state when the user flips the switch. Once the returned promise resolves, the switch shows the
   * value of `on` again, so `on` must be up to date by then.
   */
  readonly change = input.required<(on: boolean) => unknown>();
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Shows a tick box instead of a switch. */
  readonly checkbox = input(false, { transform: booleanAttribute });

  protected async save(box: HTMLInputElement) {
    await this.change()(box.checked);
    box.checked = this.on();
  }
}
