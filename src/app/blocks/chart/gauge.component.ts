import { Component, computed, input } from '@angular/core';

let drawn = 0;

/**
 * A ring that is filled as far as `part` reaches of `whole`, with the part's number in it once it is known. Its colour
 * is `--gauge-colour`, and runs over into `--gauge-end` where there is one. With `--gauge-size` its name has more room.
 */
@Component({
  selector: 'app-gauge',
  template: `
    <svg viewBox="0 0 120 120" role="img" [attr.aria-label]="label() + ': ' + (part() ?? 'unknown')">
      <linearGradient [id]="colours">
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
        [attr.stroke]="'url(#' + colours + ')'"
        [style.stroke-dasharray]="filled() + ' 1'"
      />
      <text x="60" y="60" [style.font-size.px]="size()">{{ part() ?? '–' }}</text>
    </svg>
    <span aria-hidden="true">{{ label() }}</span>
  `,
  styleUrl: './gauge.component.css',
})
export class GaugeComponent {
  readonly label = input.required<string>();
  readonly part = input.required<number | undefined>();
  readonly whole = input.required<number>();

  protected readonly colours = `gauge-${++drawn}`;
  /** As large as the ring has room for. */
  protected readonly size = computed(() => Math.min(40, 150 / String(this.part()).length));
  protected readonly filled = computed(() => this.whole() && (this.part() ?? 0) / this.whole());
}
