import { Question } from '@app/blocks/questions';

/**
 * Returns the question to ask before settings change. `scope` is "All" for the whole company, or anything else for one
 * vehicle.
 */
export function buildChangeWarning(scope: string, plateNo = ''): Question {
  const affectsAllVehicles = scope === 'All';
  const message = affectsAllVehicles
    ? 'This changes affect the whole vehicle belong to this company!'
    : `This changes affect this ${plateNo} vehicle`;
  return { header: 'Warning', message, okLabel: 'Confirm' };
}
