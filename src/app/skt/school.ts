import type { User } from '@app/services/session/session';

/** Returns the keys that identify the school in a request. Some requests expect those of `companyOf` instead. */
export const schoolOf = ({ companyId }: User) => ({ schoolId: companyId, branchId: companyId });
export const companyOf = ({ companyId }: User) => ({ companyId, branchId: companyId });
