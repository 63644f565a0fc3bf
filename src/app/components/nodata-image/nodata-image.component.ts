import { Component } from '@angular/core';

/** The picture of a list that has nothing to show. What there would be, the list says beneath it. */
@Component({
  selector: 'app-nodata-image',
  template: `
    <svg viewBox="0 0 160 96" aria-hidden="true">
      <path class="ground" d="M8 88h144" />
      <path class="road" d="M64 88 76 40h8l12 48z" />
      <path class="marks" d="M80 46v6m0 8v8m0 8v10" />
      <path class="hills" d="M16 88c8-24 28-30 44-10M100 78c14-26 38-24 46 10" />
      <path class="pin" d="M80 8a14 14 0 0 1 14 14c0 9-14 20-14 20S66 31 66 22A14 14 0 0 1 80 8z" />
      <circle class="hole" cx="80" cy="22" r="5" />
    </svg>
  `,
  styles: `
    :host {
      display: block;
    }

    svg {
      display: block;
      width: 160px;
      margin: 0 auto;
      fill: none;
      stroke-linecap: round;
      stroke-width: 2;
    }

    .ground,
    .hills {
      stroke: var(--line-strong);
    }

    .road {
      fill: var(--line);
    }

    .marks {
      stroke: var(--surface);
    }

    .pin {
      fill: var(--ink-faint);
    }

    .hole {
      fill: var(--ground);
    }
  `,
})
export class NodataImageComponent {}
