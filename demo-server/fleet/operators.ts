import type { Operator } from '@app/components/operatorform/operator';
import type { WithMoreFields, Routes } from '../routes.ts';
import type { StoredOperator, World } from '../world.ts';

type Entry =
  | 'operatorId'
  | 'cntctNo'
  | 'compnyID'
  | 'optName'
  | 'addressLine1'
  | 'addressLine2'
  | 'country'
  | 'emailId'
  | 'emergencyContactNumber'
  | 'licenceNumber'
  | 'licenceExpiry';

const exists = 'Operator Mobile No Already Exists';

/** The drivers of each company. */
export function operators({ web }: Routes, world: World) {
  const driver = (operatorID: string, name: string, telNo: string, rest: Partial<StoredOperator>): StoredOperator => ({
    companyId: 'acme',
    operatorID,
    name,
    telNo,
    address: '12 Mill Lane',
    address2: 'Tulsihalli',
    nationality: 'India',
    eMailAddress: '',
    emergencyContactNo: '',
    licenseNo: `KA05 2019 000${operatorID}`,
    licenseExpiry: '2031-05-31',
    ...rest,
  });
  for (const beginner of [
    driver('101', 'Suresh Gowda', '9000000201', { eMailAddress: 'suresh@acme.example' }),
    driver('102', 'Farida Khan', '9000000202', { emergencyContactNo: '9000000302' }),
    driver('103', 'Joseph Mathew', '9000000203', { licenseExpiry: '2024-02-29', address2: 'Harbour Town' }),
    driver('104', 'Latha Menon', '9000000204', { companyId: 'haulage' }),
    driver('105', 'Imran Sheikh', '9000000205', { eMailAddress: 'imran@haulage.example', companyId: 'haulage' }),
  ])
    world.operators.add(beginner);
  let last = 105;
  for (const [companyId, at, operatorId] of [
    ['acme', 5, '102'],
    ['haulage', 0, '104'],
  ] as const) {
    const assigned = world.fleet(companyId).at(at);
    if (assigned) assigned.operator = world.operators.findBy('id', operatorId);
  }

  const vehicleOf = (operatorID: string | number) =>
    world.vehicles.find(({ operator }) => operator?.operatorID === String(operatorID))?.record.plateNo ?? '';
  const list = (company: string): WithMoreFields<Operator>[] =>
    world.operators
      .filterBy('companyId', company)
      .map(operator => ({ ...operator, plateNo: vehicleOf(operator.operatorID) }));
  const entered = (body: Record<Entry, string>) =>
    ({
      name: body.optName,
      telNo: body.cntctNo,
      address: body.addressLine1,
      address2: body.addressLine2,
      nationality: body.country,
      eMailAddress: body.emailId,
      emergencyContactNo: body.emergencyContactNumber,
      licenseNo: body.licenceNumber,
      licenseExpiry: body.licenceExpiry,
    }) satisfies Partial<StoredOperator>;
  const isTaken = (body: Record<Entry, string>) =>
    world.operators.some(({ telNo, operatorID }) => telNo === body.cntctNo && operatorID !== body.operatorId);

  web.get('/api/vts/company/operator/:company', ({ params }) => list(JSON.parse(params.company).compnyID));

  web.post('/operator/operatorinfo', ({ query }) => JSON.stringify(list(query.companyId)));

  web.put<Entry>('/operator/addOperatorInfo', ({ body }) => {
    if (isTaken(body)) return exists;
    const { name, telNo, ...rest } = entered(body);
    world.operators.add(driver(String(++last), name, telNo, { ...rest, companyId: body.compnyID }));
    return 'persisted';
  });

  web.post<Entry>('/operator/updateOperatorInfo', ({ body }) => {
    if (isTaken(body)) return JSON.stringify({ message: exists });
    const operator = world.operators.findBy('id', String(body.operatorId));
    if (operator) world.operators.update(operator, entered(body));
    return JSON.stringify({ message: 'Updated Successfully' });
  });

  web.delete('/operator/deleteOperatorInfo', ({ query }) => {
    if (vehicleOf(query.operatorID)) return 'Operator is already Associated';
    world.operators.filterBy('id', query.operatorID).forEach(world.operators.remove);
    return 'success';
  });
}
