import { Question } from '@app/blocks/questions';

/** Returns the question to ask before settings change. They apply to all vehicles if the `scope` is "All", or to one. */
export function buildChangeWarning(scope: string, plateNo = ''): Question {
  const affectsAllVehicles = scope === 'All';
  const message = affectsAllVehicles
    ? 'This changes affect the whole vehicle belong to this company!'
    : `This changes affect this ${plateNo} vehicle`;
  return { header: 'Warning', message, ok: 'Confirm' };
}
