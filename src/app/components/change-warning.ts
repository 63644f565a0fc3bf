import { Question } from '@app/blocks/questions';

/**
 * Builds the confirmation prompt to show before settings are changed. `scope` is "All" for the whole company. Anything
 * else means a single vehicle.
 */
export function buildChangeWarning(scope: string, plateNo = ''): Question {
  const affectsAllVehicles = scope === 'All';
  const message = affectsAllVehicles
    ? 'This changes affect the whole vehicle belong to this company!'
    : `This changes affect this ${plateNo} vehicle`;
  return { header: 'Warning', message, okLabel: 'Confirm' };
}
