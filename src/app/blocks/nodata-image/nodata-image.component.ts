import { Component } from '@angular/core';

/**
 * Placeholder for an area without data: a picture and usually a projected text, which says that there's nothing to show
 * or what to do next. If the area isn't tall enough for both, only the text is shown.
 */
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
    <ng-content />
  `,
  styles: `
    :host {
      container-type: size;
      display: flex;
      flex: 1;
      flex-direction: column;
      align-items: center;
      justify-content: safe center;
      gap: 16px;
      height: var(--free-room);
      min-height: 160px;
      padding: 8px max(16px, 50% - 240px);
      color: var(--ink-soft);
      text-align: center;
      text-wrap: balance;
    }

    svg {
      flex: none;
      width: 160px;
      fill: none;
      stroke-linecap: round;
      stroke-width: 2;
    }

    @container (max-height: 140px) {
      svg {
        display: none;
      }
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
