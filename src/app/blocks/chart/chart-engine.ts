import { BarChart, CustomChart, LineChart, PieChart } from 'echarts/charts';
import { DataZoomSliderComponent, GridComponent, LegendScrollComponent, TooltipComponent } from 'echarts/components';
import { EChartsType, init, use } from 'echarts/core';
import { LabelLayout } from 'echarts/features';
import { CanvasRenderer } from 'echarts/renderers';
import { Chart, isRound } from './chart';
import { chartOptions, animationDuration } from './chart-options';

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

/** The chart library behind the charts. It is loaded with the first one. */
export class ChartEngine {
  private readonly library: EChartsType;
  private readonly sizes = new ResizeObserver(() => this.fit());
  private chart?: Chart;
  private next?: ReturnType<typeof setTimeout>;
  private drawn = -Infinity;

  constructor(private readonly element: HTMLElement) {
    this.library = init(element);
    this.sizes.observe(element);
    this.library.on(
      'click',
      ({ dataIndex }) => this.chart && isRound(this.chart) && this.chart.onCategoryClick?.(dataIndex),
    );
    this.library.getZr().on('click', ({ offsetX, offsetY }) => this.pickAt([offsetX, offsetY]));
  }

  /**
   * Every chart is drawn in a task of its own, since a page full of them would hold up everything else, and not
   * before its last movement has ended.
   */
  draw(chart: Chart) {
    this.chart = chart;
    this.next ??= setTimeout(() => this.drawNow(), Math.max(0, this.drawn + animationDuration - performance.now()));
  }

  /** Sets one category off from the others, or none. */
  highlight(dataIndex?: number) {
    this.library.dispatchAction({ type: 'downplay' });
    if (dataIndex !== undefined) this.library.dispatchAction({ type: 'highlight', dataIndex });
  }

  close() {
    clearTimeout(this.next);
    this.sizes.disconnect();
    this.library.dispose();
  }

  private drawNow() {
    this.next = undefined;
    this.drawn = performance.now();
    const options = chartOptions(this.chart!, getComputedStyle(this.element), this.element.clientWidth);
    this.library.setOption(options, { replaceMerge: ['series'] });
  }

  /** The first report of the element's size tells nothing new. */
  private fit() {
    const { clientWidth, clientHeight } = this.element;
    if (clientWidth === this.library.getWidth() && clientHeight === this.library.getHeight()) return;
    this.library.resize();
    if (this.chart) this.draw(this.chart);
  }

  /** The whole room above a category counts, so that a low column can be hit too, and one of nought. */
  private pickAt(place: [number, number]) {
    if (!this.chart || isRound(this.chart) || !this.library.containPixel('grid', place)) return;
    const [x, y] = this.library.convertFromPixel('grid', place);
    this.chart.onCategoryClick?.(this.chart.kind === 'bars' ? y : x);
  }
}
