import type { CustomSeriesRenderItemAPI, CustomSeriesRenderItemParams } from 'echarts';
import type { Chart } from './chart';

/** The pie is viewed from 45 degrees above, so its height shrinks by this factor. */
const tilt = Math.SQRT1_2;
/** Visible thickness of the pie, in pixels. */
const thickness = 35 * tilt;
/** How far the first slice is pulled out of the pie, in pixels. */
const firstSliceDistance = 12;

type Position = [x: number, y: number];

const sum = (values: readonly (number | null)[]) => values.reduce<number>((total, value) => total + (value ?? 0), 0);

/** Creates a series with a 3D pie. Each slice is labelled with its category and percentage. */
export function create3dPie(
  { categories, series: [{ name, values }] }: Chart,
  colours: readonly string[],
  textStyle: object,
) {
  const total = sum(values);
  const getFraction = (part: number) => (total ? part / total : 0);
  // The first slice starts at the top.
  const startAngles = values.map((_, i) => 2 * Math.PI * getFraction(sum(values.slice(0, i))) - Math.PI / 2);
  return {
    type: 'custom',
    name,
    coordinateSystem: 'none',
    data: values,
    renderItem({ dataIndex }: CustomSeriesRenderItemParams, api: CustomSeriesRenderItemAPI) {
      const fraction = getFraction(values[dataIndex] ?? 0);
      if (!fraction) return undefined;
      const isWholePie = fraction === 1;
      const startAngle = startAngles[dataIndex];
      const endAngle = startAngle + 2 * Math.PI * fraction;
      const middleAngle = (startAngle + endAngle) / 2;

      const availableHeight = api.getHeight() - thickness;
      const maxRadius = Math.min(api.getWidth() / 2, availableHeight / 2 / tilt);
      const radius = maxRadius - firstSliceDistance - 4;
      const distance = dataIndex === 0 && !isWholePie ? firstSliceDistance : 0;
      const centre: Position = [
        api.getWidth() / 2 + Math.cos(middleAngle) * distance,
        availableHeight / 2 + Math.sin(middleAngle) * distance * tilt,
      ];
      const getPosition = (angle: number, radiusFraction = 1): Position => [
        centre[0] + Math.cos(angle) * radius * radiusFraction,
        centre[1] + Math.sin(angle) * radius * radiusFraction * tilt,
      ];

      const arcAngles = divideArc(startAngle, endAngle, Math.max(2, Math.ceil(fraction * stepsPerCircle)));
      const fill = colours[dataIndex % colours.length];
      // Slices in front cover those behind them.
      const zIndex = 10 + Math.round(Math.sin(middleAngle) * 5) * 2;
      // Only the first slice is pulled out of the pie, so it's the only one whose sides we draw.
      const visibleSides = distance ? [startAngle, endAngle].map(angle => [centre, getPosition(angle)]) : [];
      const visibleRims = splitVisibleAngles(arcAngles).map(angles => angles.map(angle => getPosition(angle)));

      const arc = arcAngles.map(angle => getPosition(angle));
      const labelPosition = getPosition(middleAngle, isWholePie ? 0 : 0.55);
      const createLabelText = (text: string, offset: number, style = {}) => ({
        type: 'text',
        z2: 40,
        style: {
          ...textStyle,
          text,
          x: labelPosition[0],
          y: labelPosition[1] + offset,
          fill: '#000',
          align: 'center',
          verticalAlign: 'middle',
          ...style,
        },
      });
      return {
        type: 'group',
        children: [
          ...visibleSides.flatMap(edge => createWall(edge, { fill, shade: 'rgb(0 0 0 / 30%)', zIndex })),
          ...visibleRims.flatMap(edge => createWall(edge, { fill, shade: 'rgb(0 0 0 / 22%)', zIndex })),
          { type: 'polygon', shape: { points: isWholePie ? arc : [centre, ...arc] }, style: { fill }, z2: 30 },
          createLabelText(categories[dataIndex], -8, { fontWeight: 'bold', fontSize: 13 }),
          createLabelText(`${(100 * fraction).toFixed(2)}%`, 8),
        ],
      };
    },
  };
}

/** Number of straight segments that make up a full circle. */
const stepsPerCircle = 90;

/** Returns evenly spaced angles along an arc, including both ends. */
const divideArc = (startAngle: number, endAngle: number, stepCount: number) =>
  Array.from({ length: stepCount + 1 }, (_, i) => startAngle + ((endAngle - startAngle) * i) / stepCount);

/** Creates the vertical face below the edge of a slice, in the slice's colour with a translucent shade on top. */
function createWall(edge: Position[], { fill, shade, zIndex }: { fill: string; shade: string; zIndex: number }) {
  const lowerEdge = edge.map(([x, y]): Position => [x, y + thickness]).reverse();
  const shape = { points: [...edge, ...lowerEdge] };
  return [
    { type: 'polygon', shape, style: { fill }, z2: zIndex },
    { type: 'polygon', shape, style: { fill: shade }, z2: zIndex },
  ];
}

/**
 * Returns the angles at the front of the pie, where the rim is visible. Each uninterrupted stretch is a separate list.
 */
function splitVisibleAngles(angles: number[]) {
  const parts: number[][] = [[]];
  for (const angle of angles) {
    const isInFront = Math.sin(angle) > -0.01;
    if (isInFront) parts.at(-1)!.push(angle);
    else if (parts.at(-1)!.length) parts.push([]);
  }
  return parts.filter(({ length }) => length > 1);
}
