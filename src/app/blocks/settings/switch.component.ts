import { booleanAttribute, Component, input } from '@angular/core';

/**
 * A setting that is on or off. It follows the tap at once, and afterwards shows what holds: when the change was
 * cancelled or refused, it goes back by itself.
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
        (change)="follow(box)"
      />
    </label>
    <ng-content />
  `,
  styleUrl: './switch.component.css',
})
export class SwitchComponent {
  readonly label = input.required<string>();
  readonly on = input.required<boolean>();
  /** Carries the change out; `on` holds the outcome by the time it is done. */
  readonly change = input.required<(on: boolean) => unknown>();
  readonly disabled = input(false, { transform: booleanAttribute });
  /** A tick box, where the setting is one of several kinds. */
  readonly checkbox = input(false, { transform: booleanAttribute });

  protected async follow(box: HTMLInputElement) {
    await this.change()(box.checked);
    box.checked = this.on();
  }
}
