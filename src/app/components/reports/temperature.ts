import { FieldColumn, toSortableNumber } from '@app/blocks/data-grid/column';
import { TemperatureRow } from './rows';

const sensors = [1, 2, 3, 4] as const;

/** With each sensor in words. */
export type TemperatureReading = TemperatureRow & { [N in (typeof sensors)[number] as `sensor${N}`]?: string };

export function addSensorTexts(row: TemperatureRow): TemperatureReading {
  const texts = sensors.flatMap(number => {
    const sensor = row[`TEMPERATURESENSOR${number}`];
    if (!sensor) return [];
    const { name: Name, min: Min, max: Max } = sensor;
    const facts = { Name, Min, Max, Value: row[`TEMPERATURESENSOR${number}value`] };
    const texts = Object.entries(facts).map(([name, value]) => `${name}:${value ?? ''}`);
    return [[`sensor${number}`, texts.join(', ')]];
  });
  return { ...row, ...Object.fromEntries(texts) };
}

export const hasReading = (row: TemperatureReading) => sensors.some(number => row[`sensor${number}`]);

/** As many sensors as any row has. */
export const buildTemperatureColumns = (rows: readonly TemperatureReading[]): FieldColumn<TemperatureReading>[] => [
  { field: 'PlateNo', title: 'Plate No' },
  { field: 'TimeStamp', title: 'Timestamp', kind: 'date' },
  ...sensors
    .filter(number => rows.some(row => sensors.some(other => other >= number && row[`sensor${other}`])))
    .map(number => ({
      field: `sensor${number}` as const,
      title: `Temprature Sensor ${number}`,
      width: 280,
      sortValue: (row: TemperatureReading) => toSortableNumber(row[`TEMPERATURESENSOR${number}value`]),
    })),
];
