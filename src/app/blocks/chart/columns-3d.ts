import type { CustomSeriesRenderItemAPI, CustomSeriesRenderItemParams } from 'echarts';
import type { Series } from './chart';

/**
 * How far the back of a column is offset from its front, in pixels. Columns are 40 pixels deep and viewed from 15
 * degrees to the right and 5 degrees above.
 */
const depth = { x: 40 * Math.sin(Math.PI / 12), y: 40 * Math.sin(Math.PI / 36) };

/** Creates a series of 3D columns with their values on top. The columns cycle through `colours`. */
export const create3dColumns = ({ name, values }: Series, colours: readonly string[], labelStyle: object) => ({
  type: 'custom',
  name,
  data: values.map((value, i) => [i, value]),
  renderItem(_: CustomSeriesRenderItemParams, api: CustomSeriesRenderItemAPI) {
    const index = api.value(0) as number;
    const value = api.value(1) as number;
    const [centre, top] = api.coord([index, value]);
    const [, bottom] = api.coord([index, 0]);
    const categoryWidth = (api.size!([1, 0]) as number[])[0];
    const width = Math.min(30, categoryWidth * 0.6);
    const left = centre - width / 2;
    const right = centre + width / 2;
    const backRight = right + depth.x;
    const backTop = top - depth.y;
    const fill = colours[index % colours.length];
    /** Creates a face in the column's colour, with a translucent shade on top. */
    const createFace = (points: number[][], shade: string) => [
      { type: 'polygon', shape: { points }, style: { fill } },
      { type: 'polygon', shape: { points }, style: { fill: shade } },
    ];
    return {
      type: 'group',
      children: [
        { type: 'rect', shape: { x: left, y: top, width, height: bottom - top }, style: { fill } },
        // Right side
        ...createFace(
          [
            [right, top],
            [backRight, backTop],
            [backRight, bottom - depth.y],
            [right, bottom],
          ],
          'rgb(0 0 0 / 22%)',
        ),
        // Top
        ...createFace(
          [
            [left, top],
            [left + depth.x, backTop],
            [backRight, backTop],
            [right, top],
          ],
          'rgb(255 255 255 / 28%)',
        ),
        {
          type: 'text',
          style: {
            ...labelStyle,
            text: String(value),
            x: centre + depth.x / 2,
            y: backTop - 4,
            align: 'center',
            verticalAlign: 'bottom',
          },
        },
      ],
    };
  },
});
