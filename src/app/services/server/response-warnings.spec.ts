import { expect, it, vi } from 'vitest';
import { warnAboutMissingKeys } from './response-warnings';

it('warns once about a list whose records have other keys, but not about a few missing values', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const keys = ['name', 'telNo', 'address'];
  warnAboutMissingKeys([], keys);
  warnAboutMissingKeys([{ name: 'Asha' }, { name: null, telNo: '1' }], keys);
  expect(warn).not.toHaveBeenCalled();

  for (let i = 0; i < 2; i++) warnAboutMissingKeys([{ operatorName: 'Asha', telNo: '1', address: '' }], keys);
  warnAboutMissingKeys([{ name: 'Asha' }], keys);
  expect(warn.mock.calls.flat()).toEqual([
    'Unexpected records in a list: an object with the keys operatorName, telNo, address. All records lack name.',
    'Unexpected records in a list: an object with the key name. All records lack telNo, address.',
  ]);
});
