import type { CustomSeriesRenderItemAPI, CustomSeriesRenderItemParams } from 'echarts';
import type { Series } from './chart';

/** A block 40 deep, seen from 15 degrees to its right and 5 above. */
const depth = { x: 40 * Math.sin(Math.PI / 12), y: 40 * Math.sin(Math.PI / 36) };

/** Columns with a side and a top, each in its own colour and with its value above it. */
export const deepColumns = ({ name, values }: Series, colours: readonly string[], letters: object) => ({
  type: 'custom',
  name,
  data: values.map((value, i) => [i, value]),
  renderItem(_: CustomSeriesRenderItemParams, api: CustomSeriesRenderItemAPI) {
    const index = api.value(0) as number;
    const value = api.value(1) as number;
    const [middle, top] = api.coord([index, value]);
    const [, foot] = api.coord([index, 0]);
    const width = Math.min(30, (api.size!([1, 0]) as number[])[0] * 0.6);
    const [left, right] = [middle - width / 2, middle + width / 2];
    const fill = colours[index % colours.length];
    const face = (points: number[][], shade: string) => [
      { type: 'polygon', shape: { points }, style: { fill } },
      { type: 'polygon', shape: { points }, style: { fill: shade } },
    ];
    const [back, up] = [right + depth.x, top - depth.y];
    return {
      type: 'group',
      children: [
        { type: 'rect', shape: { x: left, y: top, width, height: foot - top }, style: { fill } },
        ...face(
          [
            [right, top],
            [back, up],
            [back, foot - depth.y],
            [right, foot],
          ],
          'rgb(0 0 0 / 22%)',
        ),
        ...face(
          [
            [left, top],
            [left + depth.x, up],
            [back, up],
            [right, top],
          ],
          'rgb(255 255 255 / 28%)',
        ),
        {
          type: 'text',
          style: {
            ...letters,
            text: String(value),
            x: middle + depth.x / 2,
            y: up - 4,
            align: 'center',
            verticalAlign: 'bottom',
          },
        },
      ],
    };
  },
});
