import type { CustomSeriesRenderItemAPI, CustomSeriesRenderItemParams } from 'echarts';
import type { Chart } from './chart';

/** A disc 35 thick, seen from 45 degrees above. */
const tilt = Math.SQRT1_2;
const thick = 35 * tilt;
/** How far the first slice is pulled out. */
const pulled = 12;

type Point = [number, number];

/** A pie with a rim. Every slice says its name and its share. */
export function deepPie({ categories, series: [{ name, values }] }: Chart, colours: readonly string[], text: object) {
  const sum = values.reduce<number>((total, value) => total + (value ?? 0), 0);
  const angles = values.map((_, i) => {
    const before = values.slice(0, i).reduce<number>((total, value) => total + (value ?? 0), 0);
    return -Math.PI / 2 + (sum && (2 * Math.PI * before) / sum);
  });
  return {
    type: 'custom',
    name,
    coordinateSystem: 'none',
    data: values,
    renderItem({ dataIndex }: CustomSeriesRenderItemParams, api: CustomSeriesRenderItemAPI) {
      const share = sum && (values[dataIndex] ?? 0) / sum;
      if (!share) return undefined;
      const [from, to] = [angles[dataIndex], angles[dataIndex] + 2 * Math.PI * share];
      const middle = (from + to) / 2;
      const radius = Math.min(api.getWidth() / 2 - pulled, (api.getHeight() - thick) / 2 / tilt - pulled) - 4;
      const away = dataIndex === 0 && share < 1 ? pulled : 0;
      const centre: Point = [
        api.getWidth() / 2 + Math.cos(middle) * away,
        (api.getHeight() - thick) / 2 + Math.sin(middle) * away * tilt,
      ];
      const at = (angle: number, part = 1): Point => [
        centre[0] + Math.cos(angle) * radius * part,
        centre[1] + Math.sin(angle) * radius * part * tilt,
      ];
      const steps = Math.max(2, Math.ceil(share * 90));
      const arc = Array.from({ length: steps + 1 }, (_, i) => from + ((to - from) * i) / steps);
      const fill = colours[dataIndex % colours.length];
      const face = (points: Point[], shade: string, z2: number) => [
        { type: 'polygon', shape: { points }, style: { fill }, z2 },
        { type: 'polygon', shape: { points }, style: { fill: shade }, z2 },
      ];
      const wall = (...edge: Point[]): Point[] => [...edge, ...edge.map(([x, y]): Point => [x, y + thick]).reverse()];
      // What lies in front covers what lies behind.
      const z2 = 10 + Math.round(Math.sin(middle) * 5) * 2;
      // Of the rim one sees the front. A slice that goes around the back has two pieces of it.
      const rims = arc.reduce<Point[][]>(
        (pieces, angle) => {
          if (Math.sin(angle) > -0.01) pieces.at(-1)!.push(at(angle));
          else if (pieces.at(-1)!.length) pieces.push([]);
          return pieces;
        },
        [[]],
      );
      const label = at(middle, share < 1 ? 0.55 : 0);
      const line = (content: string, y: number, style = {}) => ({
        type: 'text',
        z2: 40,
        style: {
          ...text,
          text: content,
          x: label[0],
          y: label[1] + y,
          fill: '#000',
          align: 'center',
          verticalAlign: 'middle',
          ...style,
        },
      });
      return {
        type: 'group',
        children: [
          ...(away ? [from, to].flatMap(angle => face(wall(centre, at(angle)), 'rgb(0 0 0 / 30%)', z2)) : []),
          ...rims.filter(({ length }) => length > 1).flatMap(rim => face(wall(...rim), 'rgb(0 0 0 / 22%)', z2)),
          {
            type: 'polygon',
            shape: { points: share < 1 ? [centre, ...arc.map(angle => at(angle))] : arc.map(angle => at(angle)) },
            style: { fill },
            z2: 30,
          },
          line(categories[dataIndex], -8, { fontWeight: 'bold', fontSize: 13 }),
          line(`${(100 * share).toFixed(2)}%`, 8),
        ],
      };
    },
  };
}
