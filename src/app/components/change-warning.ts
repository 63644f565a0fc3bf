import { Question } from '@app/blocks/questions';

/** Returns the question to ask before settings change, for the whole company (`scope` is "All") or for one vehicle. */
export function buildChangeWarning(scope: string, plateNo = ''): Question {
  const affectsAllVehicles = scope === 'All';
  const message = affectsAllVehicles
    ? 'This changes affect the whole vehicle belong to this company!'
    : `This changes affect this ${plateNo} vehicle`;
  return { header: 'Warning', message, okLabel: 'Confirm' };
}
