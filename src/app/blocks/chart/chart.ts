import { hasValue } from '@app/services/missing-values';

/** The data of a chart. Its texts are never interpreted as HTML. */
export interface Chart {
  kind: 'columns' | 'bars' | 'line' | 'pie' | 'ring';
  categories: readonly string[];
  series: readonly Series[];
  /** Unit that is added to every value, with the blank before it: " kmph". */
  unit?: string;
  /** Colours of the series, or of the values if there is only one series. */
  colours?: readonly string[];
  categoryTitle?: string;
  valueTitle?: string;
  /** Minimum and maximum of the value axis. By default they depend on the values. */
  valueRange?: readonly [number, number];
  /** Distance between the labels of the value axis. */
  axisStep?: number;
  /** Draws columns or a pie in 3D. Only for a single series. */
  is3d?: boolean;
  tooltip?: Tooltip | 'off';
  /** Returns the texts in the legend of a pie or ring. By default they are the categories. */
  legend?: 'off' | ((point: Point) => string);
  /** Text in the middle of a ring. */
  centreText?: string;
  /** Called with the index of the category that was clicked. */
  onCategoryClick?: (index: number) => void;
}

/** Whether the chart is a pie or ring, without axes. */
export const isPieOrRing = ({ kind }: Chart) => kind === 'pie' || kind === 'ring';

export interface Series {
  name: string;
  /** One value for each category; `null` if there is none. */
  values: readonly (number | null)[];
  /** Texts that screen readers announce instead of the values, such as a duration instead of a number of hours. */
  texts?: readonly string[];
}

/** One value of a chart, for tooltips and legends. */
export interface Point {
  series: string;
  category: string;
  /** The value with its unit; a dash if there is none. */
  value: string;
  /** Percentage of the total of the series. */
  percentage: number;
}

/** Returns the parts of a tooltip: labels and values alternate. The values are emphasized, see `emphasizeValues`. */
export type Tooltip = (point: Point) => string[];

/** Template tag for tooltips whose values are emphasized: emphasizeValues`${category}: ${value}`. */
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
