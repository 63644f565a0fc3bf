import { booleanAttribute, Component, input } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonToggle } from '@ionic/angular/ion-toggle';

/**
 * A setting that is on or off. It follows the tap at once, and afterwards shows what holds: when the change was
 * cancelled or refused, it goes back by itself.
 */
@Component({
  selector: 'app-switch',
  imports: [IonCheckbox, IonToggle],
  template: `
    @if (tick()) {
      <ion-checkbox
        #box
        justify="space-between"
        [checked]="on()"
        [disabled]="disabled()"
        (ionChange)="follow(box, $event.detail.checked)"
        >{{ label() }}</ion-checkbox
      >
    } @else {
      <ion-toggle
        #toggle
        justify="space-between"
        [checked]="on()"
        [disabled]="disabled()"
        (ionChange)="follow(toggle, $event.detail.checked)"
        >{{ label() }}</ion-toggle
      >
    }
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
  readonly tick = input(false, { transform: booleanAttribute });

  protected async follow(control: { checked: boolean }, on: boolean) {
    await this.change()(on);
    control.checked = this.on();
  }
}
