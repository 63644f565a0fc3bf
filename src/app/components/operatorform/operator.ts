import { inject, Injectable } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { remove } from '@app/services/server/request';

/** A driver of a company, as the server lists them. */
export interface Operator {
  operatorID: string | number;
  name: string;
  telNo: string;
  address: string;
  /** The city. */
  address2: string;
  /** Of the vehicle that the driver is assigned to. */
  plateNo: string;
  nationality: string;
  eMailAddress: string;
  emergencyContactNo: string;
  licenseNo: string;
  /** "yyyy-MM-dd" */
  licenseExpiry: string;
}

const associated = 'Operator is already Associated';

@Injectable({ providedIn: 'root' })
export class OperatorDeletion {
  private readonly answers = inject(Answers);

  /** The list is worth asking for again after a yes, and also when the operator turns out to have a vehicle. */
  async delete({ operatorID }: Operator) {
    const { accepted, text } = await this.answers.send(remove('/operator/deleteOperatorInfo', { operatorID }), {
      accepted: { success: 'Deleted successfully' },
      refused: { [associated]: 'Associated operator cannot be deleted' },
      by: 'toast',
    });
    return { isDeleted: accepted, isOutdated: accepted || text === associated };
  }
}
