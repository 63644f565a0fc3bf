import { expect, it } from 'vitest';
import { newSensors, placeOf, readSensors, sensorsToSave } from './temperature-sensor';

it('reads the set-up of some sensors and leaves the others at their defaults', () => {
  const [first, second, third, fourth] = readSensors(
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

it.each(['null_null', '0.0_0.0', '0_0', ''])('finds no place in "%s"', position => {
  const [sensor] = readSensors(`0|TEMPERATURESENSOR1|-2|12|0|0|Milk|null|${position}|,`);
  expect([placeOf(sensor), sensor.imei]).toEqual(['', '']);
});

it('sends what the scope asks for', () => {
  const sensors = newSensors('0,0');
  sensors[0].editEnable = true;
  sensors[2].imei = 'S3';

  expect(sensorsToSave(sensors, false).lacking?.name).toBe('Zone1');
  expect(sensorsToSave(sensors, true)).toMatchObject({ lacking: undefined, saved: [{ name: 'Zone1', status: 1 }] });

  sensors[0].imei = 'S1';
  expect(sensorsToSave(sensors, false).saved.map(({ name, status }) => [name, status])).toEqual([
    ['Zone1', 1],
    ['Zone3', 0],
  ]);
});
