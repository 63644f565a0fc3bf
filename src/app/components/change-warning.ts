import { Question } from '@app/blocks/questions';

/** Returns the question that is asked before settings change, for the whole company ("All") or for one vehicle. */
export const changeWarning = (scope: string, plateNo = ''): Question => ({
  header: 'Warning',
  message:
    scope === 'All'
      ? 'This changes affect the whole vehicle belong to this company!'
      : `This changes affect this ${plateNo} vehicle`,
  ok: 'Confirm',
});
