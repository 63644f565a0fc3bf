import type { EChartsCoreOption } from 'echarts/core';
import { create3dColumns } from './columns-3d';
import { create3dPie } from './pie-3d';
import { Chart, isPieOrRing, Point, toPoint, Tooltip } from './chart';

/** How long a chart takes to animate to its new values, in milliseconds. */
export const animationDuration = 400;

const defaultTooltip: Tooltip = ({ series, category, value }) => [`${series} ${category}: `, value];

/** Builds a tooltip from DOM elements instead of an HTML string, so that data is never interpreted as HTML. */
export function createTooltipElement(tooltip: Tooltip, points: Point[]) {
  const element = document.createElement('div');
  element.style.whiteSpace = 'pre-line';
  for (const point of points) {
    const paragraph = document.createElement('div');
    const alternatingLabelsAndValues = tooltip(point);
    for (const [i, text] of alternatingLabelsAndValues.entries()) {
      const isValue = i % 2 === 1;
      const part = document.createElement(isValue ? 'strong' : 'span');
      part.textContent = text;
      paragraph.append(part);
    }
    element.append(paragraph);
  }
  return element;
}

/** Approximate widths of a character and of the value axis, in pixels. */
const characterWidth = 7;
const axisWidth = 60;

const getCategoryWidth = (categories: readonly string[], chartWidth: number) =>
  (chartWidth - axisWidth) / categories.length;

/** Rotates category names that don't fit side by side, and truncates long ones. */
function buildCategoryLabels(categories: readonly string[], chartWidth: number) {
  const availableWidth = getCategoryWidth(categories, chartWidth);
  const maxLength = Math.max(...categories.map(category => category.length));
  const doNamesFit = (maxLength + 2) * characterWidth <= availableWidth;
  if (doNamesFit) return {};
  return { rotate: getLabelRotation(availableWidth), fontSize: 11, width: 80, overflow: 'truncate' };
}

/** Returns the rotation, in degrees, that keeps the category names from overlapping. */
function getLabelRotation(availableWidth: number) {
  if (availableWidth < 18) return 90;
  return availableWidth < 28 ? 60 : 30;
}

/** Whether there's enough room to show the values above their columns. If not, we leave them out. */
function doValuesFit({ categories, series, unit = '' }: Chart, chartWidth: number) {
  const maxLength = Math.max(...series.flatMap(({ values }) => values.map(value => `${value}${unit}`.length)));
  const maxWidth = 1.5 * getCategoryWidth(categories, chartWidth);
  return maxLength * characterWidth <= maxWidth;
}

/** What the functions below need to build a chart's options. `width` is in pixels. */
interface ChartContext {
  chart: Chart;
  width: number;
  palette: readonly string[];
  cssVariable: (name: string) => string;
  textStyle: { color: string; fontFamily: string; fontSize: number };
}

const buildLegend = ({ textStyle }: ChartContext) => ({
  type: 'scroll',
  icon: 'roundRect',
  itemWidth: 12,
  itemHeight: 12,
  textStyle,
});

const buildCategoryAxis = ({ chart, width, cssVariable, textStyle }: ChartContext) => ({
  type: 'category',
  data: chart.categories,
  name: chart.categoryTitle,
  nameLocation: 'middle',
  nameTextStyle: { padding: [6, 0, 0, 0] },
  axisTick: { show: false },
  axisLine: { lineStyle: { color: cssVariable('--line-strong') } },
  axisLabel: { ...textStyle, hideOverlap: true, ...buildCategoryLabels(chart.categories, width) },
});

const buildValueAxis = ({ chart, cssVariable, textStyle }: ChartContext) => ({
  type: 'value',
  name: chart.valueTitle,
  nameLocation: 'middle',
  min: chart.valueRange?.[0],
  max: chart.valueRange?.[1],
  axisLabel: { ...textStyle, hideOverlap: true },
  splitLine: { show: chart.kind === 'line', lineStyle: { color: cssVariable('--line') } },
});

const buildValueLabel = ({ chart: { unit = '' }, cssVariable, textStyle }: ChartContext) => ({
  ...textStyle,
  color: cssVariable('--ink'),
  show: true,
  formatter: ({ value }: { value: number }) => value + unit,
});

/** Options shared by column charts and bar charts. */
const buildBarStyle = ({ chart, cssVariable }: ChartContext) => ({
  type: 'bar',
  barMaxWidth: chart.kind === 'bars' ? 18 : 32,
  barCategoryGap: '30%',
  colorBy: chart.series.length === 1 && chart.colours ? 'data' : 'series',
  labelLayout: { hideOverlap: true },
  emphasis: { itemStyle: chart.onCategoryClick && { borderColor: cssVariable('--ink'), borderWidth: 1.5 } },
});

/**
 * Returns a series ID that stays the same between updates, so that the chart animates from the old values to the new.
 */
const getSeriesId = ({ kind }: Chart, index: number) => `${kind} ${index}`;

const buildSeries = ({ chart }: ChartContext, commonOptions: object) =>
  chart.series.map(({ name, values }, i) => ({ ...commonOptions, id: getSeriesId(chart, i), name, data: values }));

function buildColumnChart(context: ChartContext): EChartsCoreOption {
  const { chart, width, palette, cssVariable, textStyle } = context;
  const hasSingleSeries = chart.series.length === 1;
  return {
    legend: { ...buildLegend(context), show: !hasSingleSeries, top: 0 },
    grid: { outerBoundsMode: 'same', top: hasSingleSeries ? 24 : 48, right: 8, bottom: 4, left: 4 },
    xAxis: buildCategoryAxis(context),
    yAxis: { ...buildValueAxis(context), minInterval: 1, splitNumber: 3, interval: chart.axisStep },
    series: chart.is3d
      ? create3dColumns(chart.series[0], palette, { ...textStyle, fill: cssVariable('--ink') })
      : buildSeries(context, {
          ...buildBarStyle(context),
          label: { ...buildValueLabel(context), show: doValuesFit(chart, width), position: 'top' },
          itemStyle: { borderRadius: [3, 3, 0, 0] },
        }),
  };
}

function buildBarChart(context: ChartContext): EChartsCoreOption {
  const hasSingleSeries = context.chart.series.length === 1;
  return {
    legend: { ...buildLegend(context), show: !hasSingleSeries, top: 0 },
    grid: { outerBoundsMode: 'same', top: hasSingleSeries ? 4 : 32, right: 72, bottom: 4, left: 4 },
    xAxis: { ...buildValueAxis(context), axisLabel: { show: false } },
    yAxis: {
      ...buildCategoryAxis(context),
      inverse: true,
      axisLabel: { ...context.textStyle, width: 120, overflow: 'truncate' },
    },
    series: buildSeries(context, {
      ...buildBarStyle(context),
      label: { ...buildValueLabel(context), position: 'right' },
      itemStyle: { borderRadius: 3 },
    }),
  };
}

const buildLineChart = (context: ChartContext): EChartsCoreOption => ({
  legend: { ...buildLegend(context), orient: 'vertical', right: 0, top: 'middle' },
  grid: { outerBoundsMode: 'same', top: 12, right: 96, bottom: 32, left: 4 },
  xAxis: { ...buildCategoryAxis(context), boundaryGap: false, axisLabel: context.textStyle },
  yAxis: buildValueAxis(context),
  dataZoom: { type: 'slider', height: 20, bottom: 0, right: 96, showDetail: false, brushSelect: false },
  series: buildSeries(context, { type: 'line', symbolSize: 5, showSymbol: false }),
});

/**
 * Up to this width in pixels, the legend of a pie or ring is next to it instead of below. Keep this in sync with the
 * container query in `chart.component.css`.
 */
const maxNarrowWidth = 480;

/**
 * Returns the size and position of a pie or ring. `holePercentage` is the radius of the hole, relative to the largest
 * ring that would fit into the chart. In narrow charts with a legend, it's relative to the ring itself.
 */
function getPiePosition({ chart, width }: ChartContext, holePercentage: number) {
  if (chart.legend === 'off') return { radius: [`${holePercentage}%`, '96%'], center: ['50%', '50%'] };
  if (width > maxNarrowWidth) return { radius: [`${holePercentage}%`, '84%'], center: ['50%', '45%'] };
  const radius = Math.min(72, width * 0.24);
  return { radius: [(holePercentage / 100) * radius, radius], center: ['26%', '50%'] };
}

function buildPieLegend(context: ChartContext) {
  const { chart, width, textStyle } = context;
  const { legend } = chart;
  const formatCategory = (category: string) =>
    typeof legend === 'function' ? legend(toPoint(chart, 0, chart.categories.indexOf(category))) : category;
  const commonOptions = {
    show: legend !== 'off',
    formatter: formatCategory,
    itemStyle: { borderWidth: 0 },
  };
  if (width > maxNarrowWidth) return { ...buildLegend(context), bottom: 0, ...commonOptions };
  return {
    ...buildLegend(context),
    orient: 'vertical',
    left: '54%',
    top: 'middle',
    itemWidth: 8,
    itemGap: 6,
    textStyle: { ...textStyle, fontSize: 11, width: width * 0.46 - 16, overflow: 'truncate' },
    ...commonOptions,
  };
}

/** `holePercentage` sets the size of the hole in a ring. Pass 0 for a pie. */
const buildPieChart = (context: ChartContext, { holePercentage }: { holePercentage: number }): EChartsCoreOption => ({
  legend: buildPieLegend(context),
  series: context.chart.series.map(({ name, values }, seriesIndex) => ({
    type: 'pie',
    id: getSeriesId(context.chart, seriesIndex),
    name,
    ...getPiePosition(context, holePercentage),
    data: context.chart.categories.map((category, i) => ({
      name: category,
      value: values[i],
      // Empty slices get no border, because it would look like a gap between the other slices.
      itemStyle: { borderWidth: values[i] ? 2 : 0 },
    })),
    label: { show: false },
    itemStyle: { borderColor: context.cssVariable('--surface') },
    stillShowZeroSum: false,
  })),
});

function buildOptionsForKind(context: ChartContext): EChartsCoreOption {
  const { chart, width, palette, textStyle } = context;
  switch (chart.kind) {
    case 'columns':
      return buildColumnChart(context);
    case 'bars':
      return buildBarChart(context);
    case 'line':
      return buildLineChart(context);
    case 'pie':
      return chart.is3d
        ? { series: create3dPie(chart, palette, textStyle) }
        : buildPieChart(context, { holePercentage: 0 });
    case 'ring':
      return buildPieChart(context, { holePercentage: width > maxNarrowWidth ? 42 : 58 });
  }
}

interface HoveredValue {
  seriesIndex: number;
  dataIndex: number;
}

/**
 * Converts a chart to options for the chart library. The font and default colours come from `styles`, the computed
 * styles of the chart's element.
 */
export function buildChartOptions(chart: Chart, styles: CSSStyleDeclaration, width: number): EChartsCoreOption {
  const cssVariable = (name: string) => styles.getPropertyValue(name).trim();
  const palette = chart.colours ?? cssVariable('--chart-colours').split(/\s*,\s*/);
  const textStyle = { color: cssVariable('--ink-soft'), fontFamily: styles.fontFamily, fontSize: 12 };
  const { tooltip = defaultTooltip } = chart;
  const formatTooltip = (hovered: HoveredValue | HoveredValue[]) => {
    if (tooltip === 'off') return false;
    const points = [hovered].flat().map(({ seriesIndex, dataIndex }) => toPoint(chart, seriesIndex, dataIndex));
    return createTooltipElement(tooltip, points);
  };

  return {
    animation: !matchMedia('(prefers-reduced-motion: reduce)').matches,
    animationDuration,
    animationDurationUpdate: animationDuration,
    color: [...palette],
    textStyle,
    tooltip: {
      show: tooltip !== 'off',
      trigger: isPieOrRing(chart) ? 'item' : 'axis',
      axisPointer: { type: chart.kind === 'line' ? 'line' : 'shadow' },
      confine: true,
      textStyle: { ...textStyle, color: cssVariable('--ink') },
      formatter: formatTooltip,
    },
    ...buildOptionsForKind({ chart, width, palette, cssVariable, textStyle }),
  };
}
