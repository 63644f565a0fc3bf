import { Component, input } from '@angular/core';

/** Vehicle icon with the status below it, on a background tinted in the status colour. */
@Component({
  selector: 'app-model-status',
  template: `
    <svg viewBox="0 0 846.66 846.66" aria-hidden="true">
      <path [attr.d]="model()" [attr.fill]="paint()" />
    </svg>
    <span>{{ status() }}</span>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 2px;
      padding: 4px 2px;
      background: color-mix(in srgb, var(--status) 11%, white);
      color: color-mix(in srgb, var(--status) 56%, black);
      font-size: 11px;
      font-weight: 600;
      line-height: 13px;
      text-align: center;
    }

    svg {
      width: 26px;
      height: 26px;
    }
  `,
  host: { '[style.--status]': 'color()' },
})
export class ModelStatusComponent {
  /** SVG path of the vehicle icon. */
  readonly model = input.required<string>();
  /** Fill colour of the vehicle icon. */
  readonly paint = input<string>();
  readonly status = input.required<string>();
  /** Status colour. The background is a light tint of it, and the text a dark shade. */
  readonly color = input<string>();
}
