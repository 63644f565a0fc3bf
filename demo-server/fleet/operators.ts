import type { Routes } from '../routes.ts';

/** The drivers of each company. */
export function operators({ web }: Routes) {
  const all = [
    { companyId: 'acme', operatorID: '101', name: 'Suresh Gowda', telNo: '9000000201' },
    { companyId: 'acme', operatorID: '102', name: 'Farida Khan', telNo: '9000000202' },
  ];

  web.post('/operator/operatorinfo', ({ query }) =>
    JSON.stringify(all.filter(({ companyId }) => companyId === query.companyId)),
  );

  web.put('/operator/addOperatorInfo', ({ body }) => {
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
