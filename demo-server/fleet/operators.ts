import type { Operator } from '@app/components/operatorform/operator';
import { jsonAsPlainText, type WithMoreFields, type Routes } from '../routes.ts';
import type { StoredOperator, World } from '../world.ts';

type SentOperator = Record<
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
  | 'licenceExpiry',
  string
>;

const phoneNumberTakenMessage = 'Operator Mobile No Already Exists';

export function addOperatorRoutes({ web }: Routes, world: World) {
  addInitialOperators(world);

  /** Returns the plate of the operator's vehicle, or an empty string if there is none. */
  const findPlateNo = (operatorId: string) =>
    world.vehicles.find(({ operator }) => operator?.operatorID === operatorId)?.record.plateNo ?? '';

  const listOperators = (companyId: string): WithMoreFields<Operator>[] =>
    world.operators
      .filterBy('companyId', companyId)
      .map(operator => ({ ...operator, plateNo: findPlateNo(operator.operatorID) }));

  const isPhoneNumberTaken = ({ cntctNo, operatorId }: SentOperator) =>
    world.operators.some(({ telNo, operatorID }) => telNo === cntctNo && operatorID !== operatorId);

  web.get('/api/vts/company/operator/:company', ({ params }) => listOperators(JSON.parse(params.company).compnyID));

  web.post('/operator/operatorinfo', ({ query }) => jsonAsPlainText(listOperators(query.companyId)));

  web.put<SentOperator>('/operator/addOperatorInfo', ({ body }) => {
    if (isPhoneNumberTaken(body)) return phoneNumberTakenMessage;
    const operatorID = world.operators.nextUnused('id', String, 101);
    world.operators.add({ companyId: body.compnyID, operatorID, ...toOperatorDetails(body) });
    return 'persisted';
  });

  web.post<SentOperator>('/operator/updateOperatorInfo', ({ body }) => {
    if (isPhoneNumberTaken(body)) return jsonAsPlainText({ message: phoneNumberTakenMessage });
    const operator = world.operators.findBy('id', String(body.operatorId));
    if (operator) world.operators.update(operator, toOperatorDetails(body));
    return jsonAsPlainText({ message: 'Updated Successfully' });
  });

  web.delete('/operator/deleteOperatorInfo', ({ query }) => {
    const hasVehicle = !!findPlateNo(query.operatorID);
    if (hasVehicle) return 'Operator is already Associated';
    const operator = world.operators.findBy('id', query.operatorID);
    if (operator) world.operators.remove(operator);
    return 'success';
  });
}

/** Maps the field names of the operator form to those used in operator lists. */
const toOperatorDetails = (sentOperator: SentOperator) => ({
  name: sentOperator.optName,
  telNo: sentOperator.cntctNo,
  address: sentOperator.addressLine1,
  address2: sentOperator.addressLine2,
  nationality: sentOperator.country,
  eMailAddress: sentOperator.emailId,
  emergencyContactNo: sentOperator.emergencyContactNumber,
  licenseNo: sentOperator.licenceNumber,
  licenseExpiry: sentOperator.licenceExpiry,
});

function addInitialOperators(world: World) {
  const addOperator = (operatorID: string, name: string, telNo: string, details: Partial<StoredOperator>) =>
    world.operators.add({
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
      ...details,
    });
  addOperator('101', 'Suresh Gowda', '9000000201', { eMailAddress: 'suresh@acme.example' });
  addOperator('102', 'Farida Khan', '9000000202', { emergencyContactNo: '9000000302' });
  addOperator('103', 'Joseph Mathew', '9000000203', { licenseExpiry: '2024-02-29', address2: 'Harbour Town' });
  addOperator('104', 'Latha Menon', '9000000204', { companyId: 'haulage' });
  addOperator('105', 'Imran Sheikh', '9000000205', { eMailAddress: 'imran@haulage.example', companyId: 'haulage' });

  const assignments = [
    { companyId: 'acme', vehicleIndex: 5, operatorId: '102' },
    { companyId: 'haulage', vehicleIndex: 0, operatorId: '104' },
  ];
  for (const { companyId, vehicleIndex, operatorId } of assignments) {
    const vehicle = world.fleet(companyId).at(vehicleIndex);
    if (vehicle) vehicle.operator = world.operators.findBy('id', operatorId);
  }
}
