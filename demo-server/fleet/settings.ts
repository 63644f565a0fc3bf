import type { AlertConfig } from '@app/fleet/settings/settings/alert-settings/alert-switches';
import type { WiredSensor } from '@app/fleet/settings/settings/sensor-configuration/sensor-configuration.component';
import type { Routes } from '../routes.ts';
import type { World } from '../world.ts';

interface AlertRequest {
  alerttype: string;
  status: string;
  range: string;
  interval: string;
  vehicleDatas: { vin: string }[];
}

interface TemperatureRequest {
  companyId: string;
  /** "All" for the company's whole fleet. */
  vin: string;
  tempVal: TemperatureSensor[];
}

interface TemperatureSensor {
  sensor: string;
  min: string;
  max: string;
  status: number;
  /** Name of the zone in which the sensor is. */
  name: string;
  /** Serial number of the sensor. */
  imei: string;
  latLng: string;
}

/** Stores the settings of users, their companies and their vehicles. */
export function settings({ web, admin }: Routes, world: World) {
  const findUser = (companyId: string, userId: string) =>
    world.company(companyId)?.users.find(({ id }) => id === userId);

  web.post<'companyId' | 'emailAddress' | 'initialPage'>('/user/update/initialpage', ({ body }) => {
    const user = findUser(body.companyId, body.emailAddress);
    if (!user) return 'failed';
    user.initialPage = body.initialPage;
    return 'success';
  });

  web.get('/login/change/mapview', ({ query }) => {
    const user = findUser(query.company_id, query.user_id);
    if (!user) return 'failed';
    user.mapview = query.maptype;
    return 'success';
  });

  web.get('/api/vts/update/company/settings/:companyId/pushNotificationStatus/:status', ({ params }) => {
    const company = world.company(params.companyId);
    if (!company) return 'failed';
    company.preferences.pushNotificationStatus = params.status;
    return 'successfully';
  });

  const updateWatchMode = (vin: string, value: string | number) => {
    const vehicle = world.vehicle(vin);
    if (!vehicle) return '0';
    vehicle.record.watchmode = String(value);
    world.events.emit('vehicleChanged', vehicle);
    return 'Updated';
  };
  web.get('/device/updatewatchmode', ({ query }) => updateWatchMode(query.vin, query.value));
  web.post('/device/updatewatchmode', ({ query }) => updateWatchMode(query.vin, query.value));
  web.put<'vin' | 'value'>('/api/vts/company/assets/update/watchmode', ({ body }) =>
    updateWatchMode(body.vin, body.value),
  );

  addAlertRoutes({ web }, world);
  admin.post('/api/alerts/config', () => 'Done');
  addTemperatureRoutes({ web }, world);

  web.get('/sensor/getsensors', ({ query }) =>
    (world.vehicle(query.vin)?.ioDefinitions ?? []).map(({ io, ioname }): WiredSensor => ({
      id: { io: Number(io) },
      ioname,
    })),
  );

  web.post<'vin' | 'io' | 'ioname' | 'min' | 'max' | 'unit'>(
    '/sensor/addsensors',
    ({ body: { vin, io, ioname, min, max, unit } }) => {
      const vehicle = world.vehicle(vin);
      if (!vehicle) return { message: 'No such vehicle' };
      const otherSensors = vehicle.ioDefinitions.filter(sensor => sensor.io !== io);
      vehicle.ioDefinitions = [...otherSensors, { io, ioname, min, max, unit }];
      return { message: 'Sensor saved successfully' };
    },
  );
}

type AlertValues = Omit<AlertConfig, 'alertType'>;

function addAlertRoutes({ web }: Pick<Routes, 'web'>, world: World) {
  const initialSettings: [alertType: string, values: AlertValues][] = [
    ['OVERSPEED', { status: '1', alertRange: '80', refInterval: '5#Minutes' }],
    ['POWERCUT', { status: '1', alertRange: '0', refInterval: '0#Minutes' }],
    ['SOS', { status: '1', alertRange: '0', refInterval: '0#Minutes' }],
  ];
  const settingsByVin = new Map(world.vehicles.map(({ record }) => [record.vin, new Map(initialSettings)]));

  web.get('/device/bikeappalerts', ({ query }): AlertConfig[] =>
    [...(settingsByVin.get(query.vin) ?? [])].map(([alertType, values]) => ({ alertType, ...values })),
  );

  web.post<AlertRequest>('/alert/automate/alertconfig', ({ body }) => {
    const values = { status: body.status, alertRange: body.range, refInterval: body.interval };
    for (const { vin } of body.vehicleDatas) {
      const settings = settingsByVin.get(vin) ?? new Map<string, AlertValues>();
      settingsByVin.set(vin, settings.set(body.alerttype, values));
    }
    return 'persisted';
  });
}

function addTemperatureRoutes({ web }: Pick<Routes, 'web'>, world: World) {
  const formatSerialNumber = (n: number) => `TS${String(n).padStart(6, '0')}`;

  /** Formats a sensor as the server sends it. The app ignores the two fields with a 0. */
  const formatSensor = ({ sensor, min, max, status, name, imei, latLng }: TemperatureSensor) =>
    `0|${sensor}|${min}|${max}|0|${status}|${name}|${imei}|${latLng.replace(',', '_')},`;

  const sensorsByVin = new Map<string, string[]>();
  const cooledVehicles = world.vehicles.filter(({ record }) => record.isTempSensor);
  for (const [i, { record }] of cooledVehicles.entries()) {
    const shared = { status: 1, latLng: '12.97,77.59' };
    const coldRoom = { sensor: 'TEMPERATURESENSOR1', min: '-2', max: '12', name: 'Cold room', ...shared };
    const freezer = { sensor: 'TEMPERATURESENSOR2', min: '-25', max: '-10', name: 'Freezer', ...shared };
    sensorsByVin.set(record.vin, [
      formatSensor({ ...coldRoom, imei: formatSerialNumber(2 * i) }),
      formatSensor({ ...freezer, imei: formatSerialNumber(2 * i + 1) }),
    ]);
  }

  web.get('/device/vehicletemp', ({ query }) => (sensorsByVin.get(query.vin) ?? []).join(''));

  web.get('/simcard/temperature/serials', () => [901, 902, 903, 904].map(formatSerialNumber));

  web.post<TemperatureRequest>('/simcard/updatetemp', ({ body }) => {
    const vehicles = body.vin === 'All' ? world.fleet(body.companyId) : world.vehicles.filterBy('vin', body.vin);
    const sensors = body.tempVal.map(formatSensor);
    for (const { record } of vehicles) sensorsByVin.set(record.vin, sensors);
    // "c" stands for saved, "f" for failed.
    return vehicles.length ? 'c' : 'f';
  });

  /** The input of the device to which each sensor is wired. */
  const sensorOfInput: Record<string, string> = {
    77: 'TEMPERATURESENSOR1',
    78: 'TEMPERATURESENSOR2',
    79: 'TEMPERATURESENSOR3',
    76: 'TEMPERATURESENSOR4',
  };
  web.post<'vin' | 'io'>('/simcard/remove/io', ({ body }) => {
    const sensors = sensorsByVin.get(body.vin) ?? [];
    const remaining = sensors.filter(sensor => !sensor.includes(`${sensorOfInput[body.io]}|`));
    sensorsByVin.set(body.vin, remaining);
    return JSON.stringify({ message: remaining.length < sensors.length ? 'Success' : 'No Data' });
  });
}
