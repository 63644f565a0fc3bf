import { Component, computed, input } from '@angular/core';

let drawn = 0;

/** A count inside a ring, which shows its share of a whole. */
@Component({
  selector: 'app-gauge',
  template: `
    <svg viewBox="0 0 130 130" aria-hidden="true">
      <defs>
        <linearGradient [id]="gradient">
          <stop offset="0" stop-color="#4882c2" />
          <stop offset="1" stop-color="#53a9ff" />
        </linearGradient>
      </defs>
      <g fill="none" stroke-width="10">
        <circle cx="65" cy="65" r="60" stroke="#e7e8ea" />
        <circle
          class="share"
          cx="65"
          cy="65"
          r="60"
          pathLength="100"
          transform="matrix(0 -1 -1 0 130 130)"
          [attr.stroke]="'url(#' + gradient + ')'"
          [attr.stroke-dasharray]="share() + ' 100'"
        />
      </g>
    </svg>
    <strong>{{ count() }}</strong>
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
    }

    svg,
    strong {
      grid-area: 1 / 1;
    }

    svg {
      width: 100%;
    }

    strong {
      font-size: 24px;
      font-variant-numeric: tabular-nums;
    }

    .share {
      animation: fill 1s ease-out;
    }

    @keyframes fill {
      from {
        stroke-dasharray: 0 100;
      }
    }
  `,
})
export class GaugeComponent {
  readonly count = input.required<number>();
  readonly whole = input.required<number>();

  protected readonly gradient = `gauge-${drawn++}`;
  protected readonly share = computed(() => (this.whole() ? (100 * this.count()) / this.whole() : 0));
}
