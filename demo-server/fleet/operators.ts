import type { Operator } from '@app/components/fleet-form/choice-lists';
import type { AndMore, Routes } from '../routes.ts';

/** The drivers of each company. */
export function operators({ web }: Routes) {
  const all: AndMore<Operator>[] = [
    { companyId: 'acme', operatorID: '101', name: 'Suresh Gowda', telNo: '9000000201' },
    { companyId: 'acme', operatorID: '102', name: 'Farida Khan', telNo: '9000000202' },
  ];

  web.post('/operator/operatorinfo', ({ query }) =>
    JSON.stringify(all.filter(({ companyId }) => companyId === query.companyId)),
  );

  web.put<
    | 'cntctNo'
    | 'compnyID'
    | 'optName'
    | 'addressLine1'
    | 'addressLine2'
    | 'country'
    | 'emailId'
    | 'emergencyContactNumber'
    | 'licenceNumber'
    | 'licenceExpiry'
  >('/operator/addOperatorInfo', ({ body }) => {
    if (all.some(({ telNo }) => telNo === body.cntctNo)) return 'Operator Mobile No Already Exists';
    const operator = {
      companyId: body.compnyID,
      operatorID: String(101 + all.length),
      name: body.optName,
      telNo: body.cntctNo,
      address: body.addressLine1,
      address2: body.addressLine2,
      nationality: body.country,
      eMailAddress: body.emailId,
      emergencyContactNo: body.emergencyContactNumber,
      licenseNo: body.licenceNumber,
      licenseExpiry: body.licenceExpiry,
    };
    all.push(operator);
    return 'persisted';
  });
}
