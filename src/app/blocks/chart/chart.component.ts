import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { Chart, isPieOrRing } from './chart';
import type { ChartEngine } from './chart-engine';

/**
 * Shows a chart. Set its height with `--chart-height`. A visually hidden table provides the same values for screen
 * readers and keyboard users, with buttons if the categories are clickable.
 */
@Component({
  selector: 'app-chart',
  imports: [IonSpinner],
  template: `
    @let drawing = chart();
    <div
      #canvas
      class="canvas"
      aria-hidden="true"
      [class.picks]="drawing?.onCategoryClick"
      [class.hidden]="!hasValues()"
    ></div>
    @if (loading()) {
      <ion-spinner class="middle" aria-label="Loading" />
    } @else if (drawing && hasValues()) {
      @if (drawing.centreText) {
        <span class="centre" aria-hidden="true">{{ drawing.centreText }}</span>
      }
      <div class="values">
        <table>
          <caption>
            {{
              label()
            }}
          </caption>
          <tr>
            <td></td>
            @for (series of drawing.series; track $index) {
              <th scope="col">{{ series.name }}</th>
            }
          </tr>
          @for (category of drawing.categories; track $index; let row = $index) {
            <tr>
              <th scope="row">
                @if (drawing.onCategoryClick; as pick) {
                  <button type="button" (click)="pick(row)" (focus)="highlight(row)" (blur)="highlight()">
                    {{ category }}
                  </button>
                } @else {
                  {{ category }}
                }
              </th>
              @for (series of drawing.series; track $index) {
                <td>{{ series.texts?.[row] ?? series.values[row] }}{{ drawing.unit }}</td>
              }
            </tr>
          }
        </table>
      </div>
    } @else {
      <p class="middle">No data</p>
    }
  `,
  styleUrl: './chart.component.css',
})
export class ChartComponent {
  readonly chart = input<Chart>();
  /** Description of the chart for screen readers. */
  readonly label = input.required<string>();
  readonly loading = input(false);

  private readonly canvas = viewChild.required<ElementRef<HTMLElement>>('canvas');
  private readonly engine = signal<ChartEngine | undefined>(undefined);

  /** Whether there's anything to draw. Pies and rings need at least one non-zero value. */
  protected readonly hasValues = computed(() => {
    const chart = this.chart();
    if (!chart?.categories.length) return false;
    return !isPieOrRing(chart) || chart.series.some(({ values }) => values.some(Boolean));
  });

  constructor() {
    let isDestroyed = false;
    inject(DestroyRef).onDestroy(() => {
      isDestroyed = true;
      this.engine()?.destroy();
    });
    afterNextRender(async () => {
      const canvas = this.canvas().nativeElement;
      await waitUntilVisible(canvas);
      const { ChartEngine } = await import('./chart-engine');
      if (!isDestroyed) this.engine.set(new ChartEngine(canvas));
    });
    effect(() => {
      const chart = this.chart();
      if (chart) this.engine()?.draw(chart);
    });
  }

  protected highlight(index?: number) {
    this.engine()?.highlight(index);
  }
}

/** Waits until the element is on screen or close to it, because drawing all charts of a page at once would be slow. */
const waitUntilVisible = (element: Element) =>
  new Promise<void>(resolve => {
    const observer = new IntersectionObserver(
      entries => {
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
        observer.disconnect();
        resolve();
      },
      { scrollMargin: '100px' },
    );
    observer.observe(element);
  });
