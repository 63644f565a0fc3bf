import type { User } from '@app/services/session/session';

/** Returns the keys by which most requests identify the school. */
export const getSchoolIds = ({ companyId }: User) => ({ schoolId: companyId, branchId: companyId });

/** Returns the keys by which some requests identify the school instead. */
export const getCompanyIds = ({ companyId }: User) => ({ companyId, branchId: companyId });
