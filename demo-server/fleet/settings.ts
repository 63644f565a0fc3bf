import type { AlertConfig } from '@app/fleet/settings/settings/alert-settings/alert-switches';
import type { WiredSensor } from '@app/fleet/settings/settings/sensor-configuration/sensor-configuration.component';
import { jsonAsPlainText, type Routes } from '../routes.ts';
import type { World } from '../world.ts';

interface AlertConfigRequest {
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
  /** Name of the zone that the sensor monitors, e.g. "Cold room". */
  name: string;
  /** The sensor's serial number, despite the name. */
  imei: string;
  latLng: string;
}

/** Endpoints for user, company and vehicle settings. */
export function addSettingsRoutes(routes: Routes, world: World) {
  addUserSettingRoutes(routes, world);
  addWatchModeRoutes(routes, world);
  addAlertConfigRoutes(routes, world);
  addTemperatureRoutes(routes, world);
  addWiredSensorRoutes(routes, world);
}

function addUserSettingRoutes({ web }: Routes, world: World) {
  web.post<'companyId' | 'emailAddress' | 'initialPage'>('/user/update/initialpage', ({ body }) => {
    const user = world.findUser(body.companyId, body.emailAddress);
    if (!user) return 'failed';
    user.initialPage = body.initialPage;
    return 'success';
  });

  web.get('/login/change/mapview', ({ query }) => {
    const user = world.findUser(query.company_id, query.user_id);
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
}

/** Several screens can change a vehicle's watch mode, and each of them sends a different request. */
function addWatchModeRoutes({ web }: Routes, world: World) {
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
}

/** Endpoints for setting up the sensors that are wired to a device's inputs. */
function addWiredSensorRoutes({ web }: Routes, world: World) {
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

const initialAlerts: [alertType: string, values: AlertValues][] = [
  ['OVERSPEED', { status: '1', alertRange: '80', refInterval: '5#Minutes' }],
  ['POWERCUT', { status: '1', alertRange: '0', refInterval: '0#Minutes' }],
  ['SOS', { status: '1', alertRange: '0', refInterval: '0#Minutes' }],
];

function addAlertConfigRoutes({ web, admin }: Routes, world: World) {
  /** Alert settings by VIN, then by alert type. */
  const alertsByVin = new Map(world.vehicles.map(({ record }) => [record.vin, new Map(initialAlerts)]));

  web.get('/device/bikeappalerts', ({ query }): AlertConfig[] =>
    [...(alertsByVin.get(query.vin) ?? [])].map(([alertType, values]) => ({ alertType, ...values })),
  );

  web.post<AlertConfigRequest>('/alert/automate/alertconfig', ({ body }) => {
    const values = { status: body.status, alertRange: body.range, refInterval: body.interval };
    for (const { vin } of body.vehicleDatas) {
      const alerts = alertsByVin.get(vin) ?? new Map<string, AlertValues>();
      alerts.set(body.alerttype, values);
      alertsByVin.set(vin, alerts);
    }
    return 'persisted';
  });

  // On the real servers, this refreshes the cached alert settings. The demo server doesn't cache them, so there's
  // nothing to do.
  admin.post('/api/alerts/config', () => 'Done');
}

function addTemperatureRoutes({ web }: Routes, world: World) {
  const formatSerialNumber = (number: number) => `TS${String(number).padStart(6, '0')}`;

  /**
   * Formats a sensor the way the real server does. The first and fifth fields are always 0, and the app ignores them.
   *
   * Example: "0|TEMPERATURESENSOR1|-2|12|0|1|Cold room|TS000000|12.97_77.59,"
   */
  const formatSensor = ({ sensor, min, max, status, name, imei, latLng }: TemperatureSensor) =>
    `0|${sensor}|${min}|${max}|0|${status}|${name}|${imei}|${latLng.replace(',', '_')},`;

  /** Each vehicle's sensors as strings from `formatSensor`, keyed by VIN. */
  const sensorsByVin = new Map<string, string[]>();
  const cooledVehicles = world.vehicles.filter(({ record }) => record.isTempSensor);
  for (const [i, { record }] of cooledVehicles.entries()) {
    const commonFields = { status: 1, latLng: '12.97,77.59' };
    const coldRoom = {
      sensor: 'TEMPERATURESENSOR1',
      min: '-2',
      max: '12',
      name: 'Cold room',
      imei: formatSerialNumber(2 * i),
      ...commonFields,
    };
    const freezer = {
      sensor: 'TEMPERATURESENSOR2',
      min: '-25',
      max: '-10',
      name: 'Freezer',
      imei: formatSerialNumber(2 * i + 1),
      ...commonFields,
    };
    sensorsByVin.set(record.vin, [coldRoom, freezer].map(formatSensor));
  }

  web.get('/device/vehicletemp', ({ query }) => (sensorsByVin.get(query.vin) ?? []).join(''));

  /** Returns the serial numbers of spare sensors that can be assigned to a vehicle. */
  web.get('/simcard/temperature/serials', () => [901, 902, 903, 904].map(formatSerialNumber));

  web.post<TemperatureRequest>('/simcard/updatetemp', ({ body }) => {
    const vehicles = body.vin === 'All' ? world.fleet(body.companyId) : world.vehicles.filterBy('vin', body.vin);
    const sensors = body.tempVal.map(formatSensor);
    for (const { record } of vehicles) sensorsByVin.set(record.vin, sensors);
    // "c" stands for saved, "f" for failed.
    return vehicles.length ? 'c' : 'f';
  });

  /** Maps a device's input numbers to the temperature sensors that are wired to them. */
  const sensorNameByInput: Record<string, string> = {
    77: 'TEMPERATURESENSOR1',
    78: 'TEMPERATURESENSOR2',
    79: 'TEMPERATURESENSOR3',
    76: 'TEMPERATURESENSOR4',
  };
  web.post<'vin' | 'io'>('/simcard/remove/io', ({ body }) => {
    const sensors = sensorsByVin.get(body.vin) ?? [];
    const remainingSensors = sensors.filter(sensor => !sensor.includes(`${sensorNameByInput[body.io]}|`));
    sensorsByVin.set(body.vin, remainingSensors);
    const isRemoved = remainingSensors.length < sensors.length;
    return jsonAsPlainText({ message: isRemoved ? 'Success' : 'No Data' });
  });
}
