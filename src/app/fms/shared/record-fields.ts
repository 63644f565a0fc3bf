import type { User } from '@app/services/session/session';

/** Fields that tell the fleet management server which company a record belongs to. */
export const buildOwnerFields = ({ companyId }: User) => ({ companyid: companyId, branchid: companyId });

/** Fields that say who created or updated a record, and when. Those for the other action are `null`. */
export function buildAuthorFields({ userId }: User, action: 'created' | 'updated', time = new Date().toISOString()) {
  if (action === 'created') return { createddate: time, createdby: userId, updateddate: null, updatedby: null };
  return { createddate: null, createdby: null, updateddate: time, updatedby: userId };
}
