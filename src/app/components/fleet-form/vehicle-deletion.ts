import { inject, Injectable } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Questions } from '@app/blocks/questions';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import type { FleetRow } from './vehicle-entry';

@Injectable({ providedIn: 'root' })
export class VehicleDeletion {
  private readonly answers = inject(Answers);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);

  /** Asks first, and tells whether the vehicle is gone. */
  async delete({ vin, plateNo, imeiNo, operator: operatorId }: FleetRow) {
    if (!(await this.questions.ask({ header: 'Are you sure?', message: 'You want to delete!' }))) return false;
    const companyID = this.session.text('corpId');
    const emailId = this.session.text('userName');
    const vehicle = { companyID, branchID: companyID, emailId, vin, plateNo, imeiNo, operatorId, effFrom: 'AM' };
    return this.answers.tell(remove('/site/delete/vehicle', {}, vehicle), {
      accepted: { persisted: 'Deleted successfully' },
      refused: { 'Operator is already Associated': 'Associated operator cannot be deleted' },
      by: 'toast',
    });
  }
}
