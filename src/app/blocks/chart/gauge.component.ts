import { Component, computed, input } from '@angular/core';

let instanceCount = 0;

/**
 * A ring that is filled in the proportion of `part` to `whole`, with the number in its middle. CSS variables:
 * `--gauge-colour` for the colour, `--gauge-end` for a gradient to a second colour, and `--gauge-size` for the size.
 */
@Component({
  selector: 'app-gauge',
  template: `
    <svg viewBox="0 0 120 120" role="img" [attr.aria-label]="label() + ': ' + (part() ?? 'unknown')">
      <linearGradient [id]="gradientId">
        <stop class="start" />
        <stop class="end" offset="1" />
      </linearGradient>
      <circle cx="60" cy="60" r="54" />
      <circle
        cx="60"
        cy="60"
        r="54"
        class="filled"
        pathLength="1"
        [attr.stroke]="'url(#' + gradientId + ')'"
        [style.stroke-dasharray]="filledFraction() + ' 1'"
      />
      <text x="60" y="60" [style.font-size.px]="fontSize()">{{ part() ?? '–' }}</text>
    </svg>
    <span aria-hidden="true">{{ label() }}</span>
  `,
  styleUrl: './gauge.component.css',
})
export class GaugeComponent {
  readonly label = input.required<string>();
  /** `undefined` while the number is unknown. */
  readonly part = input.required<number | undefined>();
  readonly whole = input.required<number>();

  protected readonly gradientId = `gauge-${++instanceCount}`;
  /** The largest size at which the number fits into the ring. */
  protected readonly fontSize = computed(() => Math.min(40, 150 / String(this.part()).length));
  protected readonly filledFraction = computed(() => (this.whole() ? (this.part() ?? 0) / this.whole() : 0));
}
