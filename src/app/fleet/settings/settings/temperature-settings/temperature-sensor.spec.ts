import { expect, it } from 'vitest';
import {
  createDefaultSensors,
  findSensorWithoutDevice,
  getPosition,
  getSensorsToSave,
  missingPosition,
  toTemperatureSensors,
} from './temperature-sensor';

it('sensors that the set-up does not contain have default values', () => {
  const [first, second, third, fourth] = toTemperatureSensors(
    '0|TEMPERATURESENSOR2|-5|8|0|1|Milk|S1|12.9_77.5,0|TEMPERATURESENSOR4|0|9|0|0|Fruit|S2|,0|TEMPERATURESENSOR3|1|2|0|1|Lost|S3|',
  );
  expect(second).toMatchObject({
    min: '-5',
    max: '8',
    name: 'Milk',
    imei: 'S1',
    latLng: '12.9,77.5',
    editEnable: true,
  });
  expect(fourth).toMatchObject({ name: 'Fruit', io: 76, latLng: '', editEnable: false, visible: true });
  expect(first).toMatchObject({ name: 'Zone1', visible: true, latLng: '' });
  expect(third.visible).toBe(false);
});

it.each(['null_null', '0.0_0.0', '0_0', ''])('a sensor with the stored position "%s" has none', position => {
  const [sensor] = toTemperatureSensors(`0|TEMPERATURESENSOR1|-2|12|0|0|Milk|null|${position}|,`);
  expect([getPosition(sensor), sensor.imei]).toEqual(['', '']);
});

it('enabled sensors of a vehicle need a device, those of a company do not', () => {
  const sensors = createDefaultSensors(missingPosition);
  sensors[0].editEnable = true;
  sensors[2].imei = 'S3';

  expect(findSensorWithoutDevice(sensors, { isForAllVehicles: false })?.name).toBe('Zone1');
  expect(findSensorWithoutDevice(sensors, { isForAllVehicles: true })).toBeUndefined();
  expect(getSensorsToSave(sensors, { isForAllVehicles: true })).toMatchObject([{ name: 'Zone1', status: 1 }]);

  sensors[0].imei = 'S1';
  expect(findSensorWithoutDevice(sensors, { isForAllVehicles: false })).toBeUndefined();
  expect(getSensorsToSave(sensors, { isForAllVehicles: false }).map(({ name, status }) => [name, status])).toEqual([
    ['Zone1', 1],
    ['Zone3', 0],
  ]);
});
