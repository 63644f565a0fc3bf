import type { User } from '@app/services/session/session';

/** How requests name the school. Some of them take it for a company. */
export const schoolOf = ({ companyId }: User) => ({ schoolId: companyId, branchId: companyId });
export const companyOf = ({ companyId }: User) => ({ companyId, branchId: companyId });
