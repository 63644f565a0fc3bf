import type { User } from '@app/services/session/session';

/** Returns the fields that identify the owner of a record on the fleet management server. */
export const buildOwnerFields = ({ companyId }: User) => ({ companyid: companyId, branchid: companyId });

/**
 * Returns the fields that say who has created or updated a record, and when. The fields of the other action are `null`.
 */
export function buildAuthorFields({ userId }: User, action: 'created' | 'updated', time = new Date().toISOString()) {
  if (action === 'created') return { createddate: time, createdby: userId, updateddate: null, updatedby: null };
  return { createddate: null, createdby: null, updateddate: time, updatedby: userId };
}
