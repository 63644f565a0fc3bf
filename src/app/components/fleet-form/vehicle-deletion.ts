import { inject } from '@angular/core';
import { reloadWhenStale } from '@app/blocks/server-actions';
import { Deletion } from '@app/blocks/deletion';
import type { Question } from '@app/blocks/questions';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { FleetConfig } from './fleet-config';
import type { VehicleRow } from './vehicle-form-value';

/** Asked before a vehicle is deleted. */
export const deletionQuestion: Question = {
  header: 'Are you sure?',
  message: 'You want to delete!',
  isDestructive: true,
};

/** Describes how a vehicle of the company is deleted. */
export function createVehicleDeletion(): Deletion<VehicleRow> {
  const selectedVehicle = inject(SelectedVehicle);
  const session = inject(Session);
  const snapshot = inject(FleetSnapshot);
  const config = inject(FleetConfig);
  // Also reload the live fleet if the response to a deletion was lost. The message that then asks the user to check a list
  // must not mean the live fleet, so it counts as hidden.
  const isListShown = () => false;
  reloadWhenStale({ reload: () => snapshot.requestUpdate() }, isListShown);
  return {
    request: ({ vin, plateNo, imeiNo, operator: operatorId }) => {
      const { companyId: companyID, userId: emailId } = session.user();
      const vehicle = { companyID, branchID: companyID, emailId, vin, plateNo, imeiNo, operatorId };
      // The server expects `effFrom` with the same value for every vehicle.
      return remove('/site/delete/vehicle', {}, { ...vehicle, effFrom: 'AM' });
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
