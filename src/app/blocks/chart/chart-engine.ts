import { BarChart, CustomChart, LineChart, PieChart } from 'echarts/charts';
import { DataZoomSliderComponent, GridComponent, LegendScrollComponent, TooltipComponent } from 'echarts/components';
import { EChartsType, init, use } from 'echarts/core';
import { LabelLayout } from 'echarts/features';
import { CanvasRenderer } from 'echarts/renderers';
import { Chart, isPieOrRing } from './chart';
import { buildChartOptions, animationDuration } from './chart-options';

use([
  BarChart,
  CanvasRenderer,
  CustomChart,
  DataZoomSliderComponent,
  GridComponent,
  LabelLayout,
  LegendScrollComponent,
  LineChart,
  PieChart,
  TooltipComponent,
]);

/** Wraps the chart library. Only import this file lazily, because the library is large. */
export class ChartEngine {
  private readonly library: EChartsType;
  private readonly resizeObserver = new ResizeObserver(() => this.handleResize());
  private chart?: Chart;
  private pendingDraw?: ReturnType<typeof setTimeout>;
  private lastDrawnAt = -Infinity;

  constructor(private readonly element: HTMLElement) {
    this.library = init(element);
    this.resizeObserver.observe(element);
    this.library.on('click', ({ dataIndex }) => {
      if (this.chart && isPieOrRing(this.chart)) this.chart.onCategoryClick?.(dataIndex);
    });
    this.library.getZr().on('click', ({ offsetX, offsetY }) => this.handleAreaClick([offsetX, offsetY]));
  }

  /**
   * Draws the chart once the previous animation has finished. Each chart is drawn in a task of its own, because drawing
   * a whole page of charts in one go would block the browser.
   */
  draw(chart: Chart) {
    this.chart = chart;
    const remainingAnimation = this.lastDrawnAt + animationDuration - performance.now();
    this.pendingDraw ??= setTimeout(() => this.drawNow(), Math.max(0, remainingAnimation));
  }

  /** Highlights a category, or clears the highlight if `dataIndex` is omitted. */
  highlight(dataIndex?: number) {
    this.library.dispatchAction({ type: 'downplay' });
    if (dataIndex !== undefined) this.library.dispatchAction({ type: 'highlight', dataIndex });
  }

  destroy() {
    clearTimeout(this.pendingDraw);
    this.resizeObserver.disconnect();
    this.library.dispose();
  }

  private drawNow() {
    this.pendingDraw = undefined;
    this.lastDrawnAt = performance.now();
    const options = buildChartOptions(this.chart!, getComputedStyle(this.element), this.element.clientWidth);
    this.library.setOption(options, { replaceMerge: ['series'] });
  }

  private handleResize() {
    const { clientWidth, clientHeight } = this.element;
    // The observer also fires for the initial size, which the library already knows.
    if (clientWidth === this.library.getWidth() && clientHeight === this.library.getHeight()) return;
    this.library.resize();
    if (this.chart) this.draw(this.chart);
  }

  /**
   * Handles clicks in charts with axes. A category's whole area is clickable, so that users can also click categories
   * whose value is zero.
   */
  private handleAreaClick(position: [number, number]) {
    if (!this.chart || isPieOrRing(this.chart) || !this.library.containPixel('grid', position)) return;
    const [x, y] = this.library.convertFromPixel('grid', position);
    const areBarsHorizontal = this.chart.kind === 'bars';
    const categoryIndex = areBarsHorizontal ? y : x;
    this.chart.onCategoryClick?.(categoryIndex);
  }
}
