import { Deletion } from '@app/blocks/deletion';
import { remove } from '@app/services/server/request';

/** A company's operator, as returned by the server. */
export interface Operator {
  operatorID: string | number;
  name: string;
  telNo: string;
  address: string;
  /** The city, despite the name. */
  address2: string;
  /** Plate number of the operator's vehicle. */
  plateNo: string;
  nationality: string;
  eMailAddress: string;
  emergencyContactNo: string;
  licenseNo: string;
  /** "yyyy-MM-dd"; some servers add a time. */
  licenseExpiry: string;
}

export const operatorDeletion: Deletion<Operator> = {
  request: ({ operatorID }) => remove('/operator/deleteOperatorInfo', { operatorID }),
  successMessage: 'Deleted successfully',
  successResponse: 'success',
  refusalMessages: { 'Operator is already Associated': 'Associated operator cannot be deleted' },
};
