import type { EChartsCoreOption } from 'echarts/core';
import { deepColumns } from './deep-columns';
import { deepPie } from './deep-pie';
import { Chart, isRound, Point, toPoint, Tooltip } from './chart';

/** How long a chart moves to its new values, in milliseconds. */
export const animationDuration = 400;

const usualTip: Tooltip = ({ series, category, value }) => [`${series} ${category}: `, value];

/** The tip as an element, so that texts from the data stay texts. */
export function tipElement(tip: Tooltip, points: Point[]) {
  const element = document.createElement('div');
  element.style.whiteSpace = 'pre-line';
  for (const point of points) {
    const paragraph = document.createElement('div');
    for (const [i, text] of tip(point).entries()) {
      const part = document.createElement(i % 2 ? 'strong' : 'span');
      part.textContent = text;
      paragraph.append(part);
    }
    element.append(paragraph);
  }
  return element;
}

/** Names that don't fit side by side are turned, as far as it takes to keep their lines apart, and cut where they are long. */
function nameLabels(names: readonly string[], width: number) {
  const letter = 7;
  const room = (width - 60) / names.length;
  const longest = Math.max(...names.map(name => name.length));
  if ((longest + 2) * letter <= room) return {};
  return { rotate: room < 18 ? 90 : room < 28 ? 60 : 30, fontSize: 11, width: 80, overflow: 'truncate' };
}

/** Where columns stand close together, their values would run into one another; pointing at a column tells its own. */
const valuesFit = ({ categories, series, unit = '' }: Chart, width: number) => {
  const longest = Math.max(...series.flatMap(({ values }) => values.map(value => `${value}${unit}`.length)));
  return longest * 7 <= ((width - 60) / categories.length) * 1.5;
};

/** What the chart library is told to draw, in the colours and letters of the page. */
export function chartOptions(chart: Chart, styles: CSSStyleDeclaration, width: number): EChartsCoreOption {
  const { kind, categories, series, unit = '', legend: entry } = chart;
  const token = (name: string) => styles.getPropertyValue(name).trim();
  const palette = chart.colours ?? token('--chart-colours').split(/\s*,\s*/);
  const single = series.length === 1;

  const text = { color: token('--ink-soft'), fontFamily: styles.fontFamily, fontSize: 12 };
  const label = {
    ...text,
    color: token('--ink'),
    show: true,
    formatter: ({ value }: { value: number }) => value + unit,
  };
  const legend = { type: 'scroll', icon: 'roundRect', itemWidth: 12, itemHeight: 12, textStyle: text };
  const names = {
    type: 'category',
    data: categories,
    name: chart.categoryTitle,
    nameLocation: 'middle',
    nameTextStyle: { padding: [6, 0, 0, 0] },
    axisTick: { show: false },
    axisLine: { lineStyle: { color: token('--line-strong') } },
    axisLabel: { ...text, hideOverlap: true, ...nameLabels(categories, width) },
  };
  const values = {
    type: 'value',
    name: chart.valueTitle,
    nameLocation: 'middle',
    min: chart.range?.[0],
    max: chart.range?.[1],
    axisLabel: { ...text, hideOverlap: true },
    splitLine: { show: kind === 'line', lineStyle: { color: token('--line') } },
  };
  const bars = {
    type: 'bar',
    barMaxWidth: kind === 'bars' ? 18 : 32,
    barCategoryGap: '30%',
    colorBy: single && chart.colours ? 'data' : 'series',
    labelLayout: { hideOverlap: true },
    emphasis: { itemStyle: chart.onCategoryClick && { borderColor: token('--ink'), borderWidth: 1.5 } },
  };
  const tip = chart.tooltip ?? usualTip;

  // A series that keeps its id moves on from its last values; a new one is drawn from nothing.
  const id = (index: number) => `${kind} ${index}`;
  const drawn = (shape: object) => series.map(({ name, values }, i) => ({ ...shape, id: id(i), name, data: values }));
  const isNarrow = width <= 480;
  const narrowRadius = Math.min(72, width * 0.24);
  const besideRing = {
    ...legend,
    orient: 'vertical',
    left: '54%',
    top: 'middle',
    itemWidth: 8,
    itemGap: 6,
    textStyle: { ...text, fontSize: 11, width: width * 0.46 - 16, overflow: 'truncate' },
  };
  const ringPlace = (hole: string) => {
    if (chart.legend === false) return { radius: [hole, '96%'], center: ['50%', '50%'] };
    if (!isNarrow) return { radius: [hole, '84%'], center: ['50%', '45%'] };
    return { radius: [(Number.parseInt(hole) / 100) * narrowRadius, narrowRadius], center: ['26%', '50%'] };
  };
  const round = (hole: string) => ({
    legend: {
      ...(isNarrow ? besideRing : { ...legend, bottom: 0 }),
      show: entry !== false,
      formatter: entry && ((name: string) => entry(toPoint(chart, 0, categories.indexOf(name)))),
      itemStyle: { borderWidth: 0 },
    },
    series: series.map(({ name, values }, i) => ({
      type: 'pie',
      id: id(i),
      name,
      ...ringPlace(hole),
      // Of a slice of nought only the border would be seen, as a cut into the others.
      data: categories.map((name, i) => ({ name, value: values[i], itemStyle: { borderWidth: values[i] ? 2 : 0 } })),
      label: { show: false },
      itemStyle: { borderColor: token('--surface') },
      stillShowZeroSum: false,
    })),
  });

  const shapes: Record<Chart['kind'], () => EChartsCoreOption> = {
    columns: () => ({
      legend: { ...legend, show: !single, top: 0 },
      grid: { outerBoundsMode: 'same', top: single ? 24 : 48, right: 8, bottom: 4, left: 4 },
      xAxis: names,
      yAxis: { ...values, minInterval: 1, splitNumber: 3, interval: chart.step },
      series: chart.is3d
        ? deepColumns(series[0], palette, { ...text, fill: token('--ink') })
        : drawn({
            ...bars,
            label: { ...label, show: valuesFit(chart, width), position: 'top' },
            itemStyle: { borderRadius: [3, 3, 0, 0] },
          }),
    }),
    bars: () => ({
      legend: { ...legend, show: !single, top: 0 },
      grid: { outerBoundsMode: 'same', top: single ? 4 : 32, right: 72, bottom: 4, left: 4 },
      xAxis: { ...values, axisLabel: { show: false } },
      yAxis: { ...names, inverse: true, axisLabel: { ...text, width: 120, overflow: 'truncate' } },
      series: drawn({ ...bars, label: { ...label, position: 'right' }, itemStyle: { borderRadius: 3 } }),
    }),
    line: () => ({
      legend: { ...legend, orient: 'vertical', right: 0, top: 'middle' },
      grid: { outerBoundsMode: 'same', top: 12, right: 96, bottom: 32, left: 4 },
      xAxis: { ...names, boundaryGap: false, axisLabel: text },
      yAxis: values,
      dataZoom: { type: 'slider', height: 20, bottom: 0, right: 96, showDetail: false, brushSelect: false },
      series: drawn({ type: 'line', symbolSize: 5, showSymbol: false }),
    }),
    pie: () => (chart.is3d ? { series: deepPie(chart, palette, text) } : round('0%')),
    ring: () => round(isNarrow ? '58%' : '42%'),
  };

  return {
    animation: !matchMedia('(prefers-reduced-motion: reduce)').matches,
    animationDuration: animationDuration,
    animationDurationUpdate: animationDuration,
    color: [...palette],
    textStyle: text,
    tooltip: {
      show: tip !== 'off',
      trigger: isRound(chart) ? 'item' : 'axis',
      axisPointer: { type: kind === 'line' ? 'line' : 'shadow' },
      confine: true,
      textStyle: { ...text, color: token('--ink') },
      formatter: (pointed: { seriesIndex: number; dataIndex: number } | { seriesIndex: number; dataIndex: number }[]) =>
        tip !== 'off' &&
        tipElement(
          tip,
          [pointed].flat().map(({ seriesIndex, dataIndex }) => toPoint(chart, seriesIndex, dataIndex)),
        ),
    },
    ...shapes[kind](),
  };
}
