import type { Session } from '@app/services/session/session';

/** How records for the fleet management server begin: with whose they are. */
export function ownerOf(session: Session) {
  const companyid = session.text('corpId');
  return { companyid, branchid: companyid };
}

/** How they end: with who has made or changed them, and when. */
export function authorOf(session: Session, isEdit: boolean) {
  const [date, by] = [new Date().toISOString(), session.text('userName')];
  return {
    createddate: isEdit ? null : date,
    createdby: isEdit ? null : by,
    updateddate: isEdit ? date : null,
    updatedby: isEdit ? by : null,
  };
}
