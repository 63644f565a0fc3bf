import { expect, it } from 'vitest';
import { heldRecord } from './held-record';

const fresh = () => ({ name: '', gender: 'Male', rate: '1', alerts: ['late'] });
const stored = { name: null, rate: 1200 };

it('leaves empty what an edited record lacks, and begins a new one with what is usual', () => {
  const begun = (more: object) => heldRecord<object, ReturnType<typeof fresh>>({ fresh, ...more });
  const edited = { name: '', gender: '', rate: '1200', alerts: ['late'] };
  const copied = { ...edited, gender: 'Male' };
  expect(begun({}).draft()).toEqual(fresh());
  expect(begun({ opened: () => stored }).draft()).toEqual(edited);
  expect(begun({ proposed: () => stored }).draft()).toEqual(copied);

  const form = begun({});
  form.take({ record: stored });
  expect(form.draft()).toEqual(edited);
  form.take({ copied: stored });
  expect(form.draft()).toEqual(copied);
});
