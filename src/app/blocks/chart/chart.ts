import { hasValue } from '@app/services/missing-values';

/** The data and options of a chart. Its texts are never interpreted as HTML. */
export interface Chart {
  kind: 'columns' | 'bars' | 'line' | 'pie' | 'ring';
  categories: readonly string[];
  series: readonly Series[];
  /** Unit to append to the values, e.g. "%". Include the space if it needs one, as in " kmph". */
  unit?: string;
  /** Colours of the series, or of the values if there is only one series. */
  colours?: readonly string[];
  categoryTitle?: string;
  valueTitle?: string;
  /** Minimum and maximum of the value axis. Derived from the values by default. */
  valueRange?: readonly [number, number];
  /** Interval between the labels on the value axis. Only column charts support it. */
  axisStep?: number;
  /** Draws columns or a pie in 3D. Only supports a single series. */
  is3d?: boolean;
  tooltip?: Tooltip | 'off';
  /** Hides the legend of a pie or ring, or customises its texts. By default, the legend shows the category names. */
  legend?: 'off' | ((point: Point) => string);
  /** Text in the middle of a ring. */
  centreText?: string;
  /** Called with the index of the category that was clicked. */
  onCategoryClick?: (index: number) => void;
}

/** Whether the chart is a pie or ring, the two kinds without axes. */
export const isPieOrRing = ({ kind }: Chart) => kind === 'pie' || kind === 'ring';

export interface Series {
  name: string;
  /** One value per category, or `null` where there isn't one. */
  values: readonly (number | null)[];
  /** Texts for screen readers to announce instead of the values, e.g. a duration instead of a number of hours. */
  texts?: readonly string[];
}

/** A single value in a chart, as passed to tooltip and legend functions. */
export interface Point {
  series: string;
  category: string;
  /** The value with its unit, or a dash if it's missing. */
  value: string;
  /** The value's share of the series total, as a percentage. */
  percentage: number;
}

/**
 * Returns the text of a tooltip as alternating labels and values, starting with a label. The values are shown in bold.
 * Use `emphasizeValues` to build the list from a template.
 */
export type Tooltip = (point: Point) => string[];

/**
 * Template tag for tooltips that shows the interpolated values in bold, e.g. emphasizeValues`${category}: ${value}`.
 */
export const emphasizeValues = (texts: TemplateStringsArray, ...values: (string | number)[]) =>
  texts.flatMap((text, i) => {
    // There is no value after the last text.
    const isLastText = i === values.length;
    return isLastText ? [text] : [text, String(values[i])];
  });

export function toPoint({ categories, series, unit = '' }: Chart, seriesIndex: number, categoryIndex: number): Point {
  const { name, values } = series[seriesIndex];
  const value = values[categoryIndex];
  const total = values.reduce<number>((sum, otherValue) => sum + (otherValue ?? 0), 0);
  return {
    series: name,
    category: categories[categoryIndex],
    value: hasValue(value) ? `${value}${unit}` : '–',
    percentage: total && (100 * (value ?? 0)) / total,
  };
}
