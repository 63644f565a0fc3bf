import { Component, input, model } from '@angular/core';

/** Switches a page between its few modes. Fits into a toolbar. */
@Component({
  selector: 'app-mode-switch',
  template: `
    @for (each of modes(); track each) {
      <button type="button" role="radio" [attr.aria-checked]="each === mode()" (click)="mode.set(each)">
        {{ each }}
      </button>
    }
  `,
  host: { role: 'radiogroup', '[attr.aria-label]': 'label()' },
  styleUrl: './mode-switch.component.css',
})
export class ModeSwitchComponent<Mode extends string> {
  readonly label = input.required<string>();
  readonly modes = input.required<readonly Mode[]>();
  readonly mode = model.required<Mode>();
}
