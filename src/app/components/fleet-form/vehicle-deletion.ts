import { inject } from '@angular/core';
import { followListUpdates } from '@app/blocks/server-actions';
import { Deletion } from '@app/blocks/deletion';
import type { Question } from '@app/blocks/questions';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { FleetConfig } from './fleet-config';
import type { VehicleRow } from './vehicle-form-value';

export const deletionQuestion: Question = {
  header: 'Are you sure?',
  message: 'You want to delete!',
  isDestructive: true,
};

/** The server requires `effFrom`, even though it's the same for every vehicle. */
const effFromOfAllVehicles = 'AM';

/** Defines how to delete a vehicle, for both the table and the form. */
export function createVehicleDeletion(): Deletion<VehicleRow> {
  const selectedVehicle = inject(SelectedVehicle);
  const session = inject(Session);
  const snapshot = inject(FleetSnapshot);
  const config = inject(FleetConfig);
  reloadFleetAfterLostResponse(snapshot);
  return {
    request: ({ vin, plateNo, imeiNo, operator: operatorId }) => {
      const { companyId, userId } = session.user();
      const body = {
        companyID: companyId,
        branchID: companyId,
        emailId: userId,
        vin,
        plateNo,
        imeiNo,
        operatorId,
        effFrom: effFromOfAllVehicles,
      };
      return remove('/site/delete/vehicle', {}, { body });
    },
    successMessage: 'Deleted successfully',
    successResponse: 'persisted',
    refusalMessages: { 'Operator is already Associated': 'Associated operator cannot be deleted' },
    verifyInList: { listRequest: () => config.buildVehiclesRequest(session.user()), idField: 'vin' },
    afterDeletion: ({ vin }) => {
      if (selectedVehicle.vin() === vin) selectedVehicle.select(undefined);
      snapshot.requestUpdate();
    },
  };
}

/** If a change got no clear response, reloads the live fleet as well as the lists on the page. */
function reloadFleetAfterLostResponse(snapshot: FleetSnapshot) {
  // `isShown: () => false` keeps us from telling users to check the live fleet when a response is lost.
  followListUpdates({ reload: () => snapshot.requestUpdate() }, { isShown: () => false });
}
