import { expect, it } from 'vitest';
import { heldRecord } from './held-record';

const defaults = () => ({ name: '', gender: 'Male', rate: '1', alerts: ['late'] });
const stored = { name: null, rate: 1200 };

it('leaves empty what an edited record lacks, and begins a new one with what is usual', () => {
  const begun = (more: object) => heldRecord<object, ReturnType<typeof defaults>>({ defaults, ...more });
  const edited = { name: '', gender: '', rate: '1200', alerts: ['late'] };
  const copied = { ...edited, gender: 'Male' };
  expect(begun({}).draft()).toEqual(defaults());
  expect(begun({ record: () => stored }).draft()).toEqual(edited);
  expect(begun({ prefillFrom: () => stored }).draft()).toEqual(copied);

  const form = begun({});
  form.take({ record: stored });
  expect(form.draft()).toEqual(edited);
  form.take({ copied: stored });
  expect(form.draft()).toEqual(copied);
});
