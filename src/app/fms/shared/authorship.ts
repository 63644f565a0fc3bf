import type { User } from '@app/services/session/session';

/** Returns the fields that identify the owner of a record on the fleet management server. */
export const ownerOf = ({ companyId }: User) => ({ companyid: companyId, branchid: companyId });

/** Returns the fields for who has created or edited a record, and when. */
export function authorOf({ userId: by }: User, isEdit: boolean) {
  const date = new Date().toISOString();
  return {
    createddate: isEdit ? null : date,
    createdby: isEdit ? null : by,
    updateddate: isEdit ? date : null,
    updatedby: isEdit ? by : null,
  };
}
