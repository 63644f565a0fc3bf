import { Deletion } from '@app/blocks/deletion';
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
  /** "yyyy-MM-dd", from some servers with a time. */
  licenseExpiry: string;
}

export const operatorDeletion: Deletion<Operator> = {
  request: ({ operatorID }) => remove('/operator/deleteOperatorInfo', { operatorID }),
  successMessage: 'Deleted successfully',
  accepted: 'success',
  refused: { 'Operator is already Associated': 'Associated operator cannot be deleted' },
};
