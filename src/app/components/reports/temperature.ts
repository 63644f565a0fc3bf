import { FieldColumn, toSortableNumber } from '@app/blocks/data-grid/column';
import { TemperatureRow } from './rows';

const sensorNumbers = [1, 2, 3, 4] as const;

/** A row of the temperature report, plus a display text for each of its sensors. */
export type TemperatureReading = TemperatureRow & { [N in (typeof sensorNumbers)[number] as `sensor${N}`]?: string };

export function addSensorTexts(row: TemperatureRow): TemperatureReading {
  const reading: TemperatureReading = { ...row };
  for (const number of sensorNumbers) {
    const sensor = row[`TEMPERATURESENSOR${number}`];
    if (!sensor) continue;
    const { name, min, max } = sensor;
    const value = row[`TEMPERATURESENSOR${number}value`];
    reading[`sensor${number}`] = `Name:${name ?? ''}, Min:${min ?? ''}, Max:${max ?? ''}, Value:${value ?? ''}`;
  }
  return reading;
}

export const hasSensor = (row: TemperatureReading) => sensorNumbers.some(number => row[`sensor${number}`]);

/** Builds the columns, including one for each sensor from 1 up to the highest number that occurs in the rows. */
export function buildTemperatureColumns(rows: readonly TemperatureReading[]): FieldColumn<TemperatureReading>[] {
  const highestUsedNumber = sensorNumbers.findLast(number => rows.some(row => row[`sensor${number}`])) ?? 0;
  const sensorColumns = sensorNumbers
    .filter(number => number <= highestUsedNumber)
    .map((number): FieldColumn<TemperatureReading> => ({
      field: `sensor${number}`,
      title: `Temprature Sensor ${number}`,
      width: 280,
      sortValue: row => toSortableNumber(row[`TEMPERATURESENSOR${number}value`]),
    }));
  return [
    { field: 'PlateNo', title: 'Plate No' },
    { field: 'TimeStamp', title: 'Timestamp', kind: 'date' },
    ...sensorColumns,
  ];
}
