import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';
import { manufacturerCompanyId } from './request-lines';

/** A device whose card the provider can activate. The date is missing before the activation is requested. */
export interface ActivatedDevice {
  iccidno: string;
  vltdsno: string;
  imei: string;
  carequestdate: string | null;
  createdby: string | null;
}

/** A request for the commercial activation of a device. The server assigns its id. */
export interface ActivationRequest extends ActivatedDevice {
  carequestid: '';
  createddate: null;
  updatedby: string | null;
  updateddate: null;
}

/**
 * Returns a function that asks the provider to activate the cards of devices. It resolves to whether the server
 * accepted the request. Pass `howToCheck` if the page's list doesn't show which requests were saved.
 */
export function createActivationSender(howToCheck?: string) {
  const serverActions = inject(ServerActions);
  return (devices: readonly ActivatedDevice[]) => {
    const requests = devices.map(({ iccidno, vltdsno, imei, carequestdate, createdby }): ActivationRequest => ({
      carequestid: '',
      iccidno,
      vltdsno,
      imei,
      carequestdate,
      createdby,
      createddate: null,
      updatedby: createdby,
      updateddate: null,
    }));
    return serverActions.submit(
      post('/sensorise/saveSensoriseCARequest', requests, {
        companyid: manufacturerCompanyId,
        branchid: manufacturerCompanyId,
      }),
      {
        successResponse: 'CA Request Saved Successfully',
        refusalMessages: 'Please Contact Support Team',
        howToCheck,
      },
    );
  };
}
