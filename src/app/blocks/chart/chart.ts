import { hasValue } from '@app/services/missing-values';

/** What a chart shows. Its texts stay texts: none becomes markup. */
export interface Chart {
  kind: 'columns' | 'bars' | 'line' | 'pie' | 'ring';
  categories: readonly string[];
  series: readonly Series[];
  /** Follows every value directly: " kmph". */
  unit?: string;
  /** In turn for the series, or for the values of a single one. */
  colours?: readonly string[];
  categoryTitle?: string;
  valueTitle?: string;
  /** Where the value axis begins and ends; otherwise it follows the values. */
  range?: readonly [number, number];
  /** How far the marks of the value axis are apart. */
  step?: number;
  /** Draws the columns of a single series as blocks, or a pie as a disc, out of which its first slice is pulled. */
  is3d?: boolean;
  /** What pointing at a value says. */
  tooltip?: Tooltip | 'off';
  /** What stands beside the colours of a pie or ring, if not the names alone. Off where the page says it itself. */
  legend?: false | ((point: Point) => string);
  /** Stands in the hole of a ring. */
  centreText?: string;
  /** Called with the place of the category that was clicked. */
  onCategoryClick?: (index: number) => void;
}

export const isRound = ({ kind }: Chart) => kind === 'pie' || kind === 'ring';

export interface Series {
  name: string;
  /** One for each category; null where nothing was measured. */
  values: readonly (number | null)[];
  /** What is read out in place of each value, where people know it by another text. */
  texts?: readonly string[];
}

export interface Point {
  series: string;
  category: string;
  /** With its unit; a dash where nothing was measured. */
  value: string;
  /** In per cent of the series. */
  share: number;
}

/** Texts by turns plain and strong, as `strong` makes them. */
export type Tooltip = (point: Point) => string[];

/** A text whose values stand out: strong`${category}: ${value}`. */
export const emphasizeValues = (texts: TemplateStringsArray, ...values: (string | number)[]) =>
  texts.flatMap((text, i) => (i < values.length ? [text, String(values[i])] : [text]));

export function toPoint({ categories, series, unit = '' }: Chart, seriesIndex: number, index: number): Point {
  const { name, values } = series[seriesIndex];
  const value = values[index];
  const sum = values.reduce<number>((total, each) => total + (each ?? 0), 0);
  return {
    series: name,
    category: categories[index],
    value: hasValue(value) ? `${value}${unit}` : '–',
    share: sum && (100 * (value ?? 0)) / sum,
  };
}
