import { afterEach, expect, it, vi } from 'vitest';
import { environment } from '@env/environment';
import { openLink } from './open-link';

const { web } = environment.serverUrl;
afterEach(() => {
  environment.serverUrl.web = web;
  vi.restoreAllMocks();
});

it.each([
  ['https://files.example/i-31.pdf', 'https://files.example/i-31.pdf'],
  ['/documents/i-31.pdf', 'https://fleet.example/documents/i-31.pdf'],
  ['documents/March/i 31.pdf', 'https://fleet.example/documents/March/i%2031.pdf'],
  ['javascript:alert(1)', undefined],
  ['N/A', undefined],
  ['not uploaded', undefined],
  [null, undefined],
])('the link %s opens the page %s', (link, page) => {
  environment.serverUrl.web = 'https://fleet.example/fleettracking';
  const open = vi.spyOn(globalThis, 'open').mockReturnValue(null);
  expect(openLink(link)).toBe(!!page);
  expect(open.mock.calls.map(([url]) => url)).toEqual(page ? [page] : []);
});
