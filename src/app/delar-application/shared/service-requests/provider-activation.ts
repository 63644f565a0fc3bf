import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';
import { manufacturerCompanyId } from './request-lines';

/** A device whose card the provider can activate. `carequestdate` is `null` before the activation is requested. */
export interface ActivatableDevice {
  iccidno: string;
  vltdsno: string;
  imei: string;
  carequestdate: string | null;
  createdby: string | null;
}

const idSetByServer = '';

/** A commercial activation (CA) request for one device. */
export interface ActivationRequest extends ActivatableDevice {
  carequestid: typeof idSetByServer;
  createddate: null;
  updatedby: string | null;
  updateddate: null;
}

/**
 * Returns a function that asks the provider to activate the cards in the given devices. It resolves to whether the
 * server accepted the request.
 *
 * If the page's list doesn't show which requests were saved, pass a `noResponseHint` that tells the user where to
 * check.
 */
export function createActivationSender(noResponseHint?: string) {
  const serverActions = inject(ServerActions);
  const query = { companyid: manufacturerCompanyId, branchid: manufacturerCompanyId };
  return (devices: readonly ActivatableDevice[]) =>
    serverActions.submit(post('/sensorise/saveSensoriseCARequest', devices.map(toActivationRequest), query), {
      successResponse: 'CA Request Saved Successfully',
      refusalMessages: 'Please Contact Support Team',
      noResponseHint,
    });
}

function toActivationRequest(device: ActivatableDevice): ActivationRequest {
  const { iccidno, vltdsno, imei, carequestdate, createdby } = device;
  return {
    carequestid: idSetByServer,
    iccidno,
    vltdsno,
    imei,
    carequestdate,
    createdby,
    createddate: null,
    updatedby: createdby,
    updateddate: null,
  };
}
