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

interface SensorRequest {
  companyId: string;
  vin: string;
  tempVal: (Record<'sensor' | 'min' | 'max' | 'name' | 'imei' | 'latLng', string> & { status: number })[];
}

/** What fleet users set for themselves, their company and their vehicles. */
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

  const watch = (vin: string, value: string | number) => {
    const vehicle = world.vehicle(vin);
    if (!vehicle) return '0';
    vehicle.record.watchmode = String(value);
    world.events.emit('vehicleReported', vehicle);
    return 'Updated';
  };
  web.get('/device/updatewatchmode', ({ query }) => watch(query.vin, query.value));
  web.post('/device/updatewatchmode', ({ query }) => watch(query.vin, query.value));
  web.put<'vin' | 'value'>('/api/vts/company/assets/update/watchmode', ({ body }) => watch(body.vin, body.value));

  alerts({ web }, world);
  admin.post('/api/alerts/config', () => 'Done');
  temperature({ web }, world);

  web.get('/sensor/getsensors', ({ query }) =>
    (world.vehicle(query.vin)?.ioDefinitions ?? []).map(({ io, ioname }): WiredSensor => ({ id: { io: Number(io) }, ioname })),
  );

  web.post<'vin' | 'io' | 'ioname' | 'min' | 'max' | 'unit'>(
    '/sensor/addsensors',
    ({ body: { vin, io, ioname, min, max, unit } }) => {
      const vehicle = world.vehicle(vin);
      if (!vehicle) return { message: 'No such vehicle' };
      vehicle.ioDefinitions = [...vehicle.ioDefinitions.filter(wired => wired.io !== io), { io, ioname, min, max, unit }];
      return { message: 'Sensor saved successfully' };
    },
  );
}

function alerts({ web }: Pick<Routes, 'web'>, world: World) {
  const none = { alertRange: '0', refInterval: '0#Minutes' };
  const initial = { OVERSPEED: { alertRange: '80', refInterval: '5#Minutes' }, POWERCUT: none, SOS: none };
  const configured = new Map(
    world.vehicles.map(({ record }) => [
      record.vin,
      new Map<string, Omit<AlertConfig, 'alertType'>>(
        Object.entries(initial).map(([type, values]) => [type, { status: '1', ...values }]),
      ),
    ]),
  );

  web.get('/device/bikeappalerts', ({ query }): AlertConfig[] =>
    [...(configured.get(query.vin) ?? [])].map(([alertType, values]) => ({ alertType, ...values })),
  );

  web.post<AlertRequest>('/alert/automate/alertconfig', ({ body }) => {
    const values = { status: body.status, alertRange: body.range, refInterval: body.interval };
    for (const { vin } of body.vehicleDatas)
      configured.set(vin, new Map(configured.get(vin)).set(body.alerttype, values));
    return 'persisted';
  });
}

function temperature({ web }: Pick<Routes, 'web'>, world: World) {
  const serial = (n: number) => `TS${String(n).padStart(6, '0')}`;
  const cooled = world.vehicles.filter(({ record }) => record.isTempSensor);
  const setups = new Map(
    cooled.map(({ record }, i) => [
      record.vin,
      [
        `0|TEMPERATURESENSOR1|-2|12|0|1|Cold room|${serial(2 * i)}|12.97_77.59,`,
        `0|TEMPERATURESENSOR2|-25|-10|0|1|Freezer|${serial(2 * i + 1)}|12.97_77.59,`,
      ],
    ]),
  );

  web.get('/device/vehicletemp', ({ query }) => (setups.get(query.vin) ?? []).join(''));

  web.get('/simcard/temperature/serials', () => [901, 902, 903, 904].map(serial));

  web.post<SensorRequest>('/simcard/updatetemp', ({ body }) => {
    const vehicles = body.vin === 'All' ? world.fleet(body.companyId) : world.vehicles.filterBy('vin', body.vin);
    const records = body.tempVal.map(
      ({ sensor, min, max, status, name, imei, latLng }) =>
        `0|${sensor}|${min}|${max}|0|${status}|${name}|${imei}|${latLng.replace(',', '_')},`,
    );
    for (const { record } of vehicles) setups.set(record.vin, records);
    return vehicles.length ? 'c' : 'f';
  });

  const inputs: Record<string, string> = { 77: '1', 78: '2', 79: '3', 76: '4' };
  web.post<'vin' | 'io'>('/simcard/remove/io', ({ body }) => {
    const setup = setups.get(body.vin) ?? [];
    const left = setup.filter(record => !record.includes(`TEMPERATURESENSOR${inputs[body.io]}|`));
    setups.set(body.vin, left);
    return JSON.stringify({ message: left.length < setup.length ? 'Success' : 'No Data' });
  });
}
