import { inject, Injectable } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import type { Question } from '@app/blocks/questions';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import type { FleetRow } from './vehicle-entry';

/** Asked before a vehicle is deleted. */
export const vehicleDeletion: Question = { header: 'Are you sure?', message: 'You want to delete!', removes: true };

const associated = 'Operator is already Associated';

@Injectable({ providedIn: 'root' })
export class VehicleDeletion {
  private readonly answers = inject(Answers);
  private readonly session = inject(Session);
  private readonly snapshot = inject(FleetSnapshot);

  /** The list is worth asking for again after a yes, and also when the vehicle turns out to have an operator. */
  async delete({ vin, plateNo, imeiNo, operator: operatorId }: FleetRow) {
    const { companyId: companyID, userId: emailId } = this.session.user();
    const vehicle = { companyID, branchID: companyID, emailId, vin, plateNo, imeiNo, operatorId, effFrom: 'AM' };
    const { accepted, text } = await this.answers.send(remove('/site/delete/vehicle', {}, vehicle), {
      accepted: { persisted: 'Deleted successfully' },
      refused: { [associated]: 'Associated operator cannot be deleted' },
      by: 'toast',
    });
    if (accepted) this.snapshot.renew();
    return { isDeleted: accepted, isOutdated: accepted || text === associated };
  }
}
