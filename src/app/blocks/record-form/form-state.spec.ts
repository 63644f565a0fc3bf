import { expect, it } from 'vitest';
import { createFormState } from './form-state';

const defaults = () => ({ name: '', gender: 'Male', rate: '1', alerts: ['late'] });
const storedRecord = { name: null, rate: 1200 };

it('a record form shows default texts only for new records, not for texts that an edited record lacks', () => {
  const createState = (options: object) =>
    createFormState<object, ReturnType<typeof defaults>>({ defaults, ...options });
  const editedEntries = { name: '', gender: '', rate: '1200', alerts: ['late'] };
  const copiedEntries = { ...editedEntries, gender: 'Male' };
  expect(createState({}).draft()).toEqual(defaults());
  expect(createState({ editedRecord: () => storedRecord }).draft()).toEqual(editedEntries);
  expect(createState({ prefillFrom: () => storedRecord }).draft()).toEqual(copiedEntries);

  const state = createState({});
  state.startFrom({ editedRecord: storedRecord });
  expect(state.draft()).toEqual(editedEntries);
  state.startFrom({ copiedRecord: storedRecord });
  expect(state.draft()).toEqual(copiedEntries);
});
