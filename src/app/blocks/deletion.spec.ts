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
  successResponse: 'persisted',
  refusalMessages: { associated: 'It has an operator' },
  verifyInList: { listRequest: () => get('/gates'), idField: 'id' },
};
const unclearMessage = 'The server gave no clear answer. Please check the list to see whether it is still there.';

it.each([
  // Response to the deletion, the list that we check afterwards (`undefined` if we don't), and the message for the
  // user.
  ['persisted', undefined, 'Gone'],
  ['associated', undefined, 'It has an operator'],
  ['removed', '[{"id":"2"}]', 'Gone'],
  ['', '[]', 'Gone'],
  ['removed', 'No Data', 'Gone'],
  ['Gate is in use by Route 7', '[{"id":"1"}]', 'Not deleted: Gate is in use by Route 7'],
  ['{"message":"success"}', '{"North":[{"id":2}],"South":[{"id":1}]}', 'Not deleted: success'],
  ['Access denied', '[]', unclearMessage],
  ['Unauthorized', '[]', unclearMessage],
  ['removed', '{"error":"no list"}', unclearMessage],
  ['removed', '[{"error":"no list"}]', unclearMessage],
  ['<html></html>', undefined, 'The server did not answer. Please check the list to see whether it is still there.'],
])(
  'deleting a record: after the response "%s" and the list %s, the user reads "%s"',
  async (response, list, message) => {
    const reply = ({ method }: Request) => of(readReply({ status: 200, text: method === 'DELETE' ? response : list! }));
    const showMessage = vi.fn(() => Promise.resolve());
    const dialogs = {
      presentToast: showMessage,
      showAlert: showMessage,
      presentLoader: () => Promise.resolve(showMessage),
    };
    TestBed.configureTestingModule({ providers: [{ provide: Dialogs, useValue: dialogs }] });
    vi.spyOn(TestBed.inject(Server), 'send').mockImplementation(reply as Server['send']);
    const warn = vi.spyOn(console, 'warn').mockClear().mockReturnValue();

    const isDeleted = message === 'Gone';
    expect(await TestBed.inject(Deletions).delete({ id: 1 }, gate)).toBe(isDeleted);
    expect(showMessage).toHaveBeenLastCalledWith(message, isDeleted ? 'success' : 'error');
    const isListUnreadable = !!list?.includes('error');
    expect(warn).toHaveBeenCalledTimes(isListUnreadable ? 1 : 0);
  },
);
