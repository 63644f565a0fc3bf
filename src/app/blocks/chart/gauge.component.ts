import { Component, computed, input } from '@angular/core';

let instanceCount = 0;

/**
 * A ring that fills up according to the ratio of `part` to `whole`, with `part` in the middle. CSS variables:
 *
 * - `--gauge-colour`: colour of the ring
 * - `--gauge-end`: second colour, for a gradient
 * - `--gauge-size`: diameter of the ring
 * - `--gauge-turn`: transform that sets where the ring starts and which way it fills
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
  /** Shrinks long numbers so that they fit inside the ring. */
  protected readonly fontSize = computed(() => Math.min(40, 150 / String(this.part()).length));
  protected readonly filledFraction = computed(() => (this.whole() ? (this.part() ?? 0) / this.whole() : 0));
}
