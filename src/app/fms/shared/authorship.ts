import type { User } from '@app/services/session/session';

/** How records for the fleet management server begin: with whose they are. */
export const ownerOf = ({ companyId }: User) => ({ companyid: companyId, branchid: companyId });

/** How they end: with who has made or changed them, and when. */
export function authorOf({ userId: by }: User, isEdit: boolean) {
  const date = new Date().toISOString();
  return {
    createddate: isEdit ? null : date,
    createdby: isEdit ? null : by,
    updateddate: isEdit ? date : null,
    updatedby: isEdit ? by : null,
  };
}
