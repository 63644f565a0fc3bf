import { FieldColumn, toSortableNumber } from '@app/blocks/data-grid/column';
import { TemperatureRow } from './rows';

const sensors = [1, 2, 3, 4] as const;

/** A row of the temperature report, with a text for each of its sensors. */
export type TemperatureReading = TemperatureRow & { [N in (typeof sensors)[number] as `sensor${N}`]?: string };

export function addSensorTexts(row: TemperatureRow): TemperatureReading {
  const textsByField = sensors.flatMap(number => {
    const sensor = row[`TEMPERATURESENSOR${number}`];
    if (!sensor) return [];
    const { name, min, max } = sensor;
    const value = row[`TEMPERATURESENSOR${number}value`];
    const text = `Name:${name ?? ''}, Min:${min ?? ''}, Max:${max ?? ''}, Value:${value ?? ''}`;
    return [[`sensor${number}`, text]];
  });
  return { ...row, ...Object.fromEntries(textsByField) };
}

export const hasReading = (row: TemperatureReading) => sensors.some(number => row[`sensor${number}`]);

/** Returns the columns, with one for each sensor up to the highest number in the rows. */
export function buildTemperatureColumns(rows: readonly TemperatureReading[]): FieldColumn<TemperatureReading>[] {
  const lastSensor = sensors.findLast(number => rows.some(row => row[`sensor${number}`])) ?? 0;
  return [
    { field: 'PlateNo', title: 'Plate No' },
    { field: 'TimeStamp', title: 'Timestamp', kind: 'date' },
    ...sensors
      .filter(number => number <= lastSensor)
      .map((number): FieldColumn<TemperatureReading> => ({
        field: `sensor${number}`,
        title: `Temprature Sensor ${number}`,
        width: 280,
        sortValue: row => toSortableNumber(row[`TEMPERATURESENSOR${number}value`]),
      })),
  ];
}
