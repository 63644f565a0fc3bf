import { Component, input } from '@angular/core';
import { formatAmount } from '@app/blocks/data-grid/column';

/** Summary totals, each shown with its label. */
@Component({
  selector: 'app-figures',
  template: `
    <dl>
      @for (total of totals(); track total[0]) {
        <div>
          <dt>{{ total[0] }}</dt>
          <dd>{{ formatAmount(total[1]) }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
    }

    dl {
      display: flex;
      flex-wrap: wrap;
      gap: 8px 32px;
    }

    dt {
      color: var(--ink-soft);
    }

    dd {
      font-weight: 600;
      font-size: var(--text-title);
      font-variant-numeric: tabular-nums;
    }

    :host([large]) dd {
      font-size: var(--text-large);
    }

    @media (min-width: 768px) {
      :host([large]) dl {
        flex-direction: column;
        gap: 16px;
      }

      :host([large]) dd {
        font-size: 28px;
        line-height: 36px;
      }
    }
  `,
})
export class FiguresComponent {
  readonly totals = input.required<readonly (readonly [label: string, value: string | number])[]>();

  protected readonly formatAmount = formatAmount;
}
