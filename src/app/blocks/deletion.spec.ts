import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { Dialogs } from '@app/services/dialogs';
import { get, remove, Request } from '@app/services/server/request';
import { readReply, Server } from '@app/services/server/server';
import { Deletion, Deletions } from './deletion';

const gate: Deletion<{ id: number }> = {
  request: ({ id }) => remove('/gate', { id }),
  successMessage: 'Gone',
  accepted: 'persisted',
  refused: { associated: 'It has an operator' },
  verifyInList: { in: () => get('/gates'), by: 'id' },
};
const unclear = 'The server gave no clear answer. Please check the list to see whether it is still there.';

it.each([
  // What the server answers, what its list then holds, and what the user reads.
  ['persisted', undefined, 'Gone'],
  ['associated', undefined, 'It has an operator'],
  ['removed', '[{"id":"2"}]', 'Gone'],
  ['', '[]', 'Gone'],
  ['Gate is in use by Route 7', '[{"id":"1"}]', 'Not deleted: Gate is in use by Route 7'],
  ['{"message":"success"}', '{"North":[{"id":2}],"South":[{"id":1}]}', 'Not deleted: success'],
  ['Access denied', '[]', unclear],
  ['Unauthorized', '[]', unclear],
  ['removed', '{"error":"no list"}', unclear],
  ['removed', '[{"error":"no list"}]', unclear],
  ['<html></html>', undefined, 'The server did not answer. Please check the list to see whether it is still there.'],
])('"%s", with %s still there, reads "%s"', async (answer, list, read) => {
  const reply = ({ method }: Request) => of(readReply({ status: 200, text: method === 'DELETE' ? answer : list! }));
  const tell = vi.fn(() => Promise.resolve());
  const dialogs = { presentToast: tell, showConfirm: tell, presentLoader: () => Promise.resolve(tell) };
  TestBed.configureTestingModule({ providers: [{ provide: Dialogs, useValue: dialogs }] });
  vi.spyOn(TestBed.inject(Server), 'reply').mockImplementation(reply as Server['reply']);

  expect(await TestBed.inject(Deletions).delete({ id: 1 }, gate)).toBe(read === 'Gone');
  expect(tell).toHaveBeenLastCalledWith(read, read === 'Gone' ? 'success' : 'refusal');
});
