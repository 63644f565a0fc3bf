/*
 * Checks how `ServerActions` judges replies, when it asks before sending again, what it tells the
 * user and what it does to a list on the page. The tests replace `Dialogs` and the `send` method
 * of `Server`, while `readReply` and the judging code run for real. The first test holds replies
 * back to control their order; the others answer at once and run through tables of cases.
 */
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { readReply, Reply, Server } from '@app/services/server/server';
import { ServerActions, SubmitOptions, anyNonError, anySuccess, followListUpdates } from './server-actions';
import { Questions } from './questions';

it('asks before each further payment while the outcome of one is unknown, even if another was accepted since', async () => {
  // Fits `presentLoader`, whose promise must deliver a function that hides the loader again.
  const resolveToHide = () => Promise.resolve(() => Promise.resolve());
  const dialogs = { showAlert: resolveToHide, presentLoader: resolveToHide };
  // Any truthy answer counts as the user's consent.
  const ask = vi.fn(() => Promise.resolve({}));
  TestBed.configureTestingModule({
    providers: [
      { provide: Dialogs, useValue: dialogs },
      { provide: Questions, useValue: { ask } },
    ],
  });
  // One entry per request that was really sent, in sending order, so that the test can answer them
  // out of order.
  const replies: Subject<Reply>[] = [];
  vi.spyOn(TestBed.inject(Server), 'send').mockImplementation((() => {
    replies.push(new Subject());
    return replies.at(-1)!;
  }) as Server['send']);
  const serverActions = TestBed.inject(ServerActions);
  const pay = (amount: string) =>
    serverActions.submit(post('/pay', { amount }), { successResponse: 'Saved', duplicatePaymentKey: '7' });
  const respond = async (index: number, status: number) => {
    // A payment that needs confirmation is sent only after the question is answered, so its entry
    // may not exist yet.
    await vi.waitFor(() => expect(replies.length).toBeGreaterThan(index));
    replies[index].next(readReply({ status, text: 'Saved' }));
    replies[index].complete();
  };

  const firstPayment = pay('50');
  // The amounts must differ. An identical request would share the outcome of the one in flight
  // instead of being sent.
  const secondPayment = pay('20');
  await respond(1, 200);
  expect(await secondPayment).toBe(true);
  // The second payment's success has removed the shared payment key. This unclear reply must add
  // it again, or the third payment would go out without a question.
  await respond(0, 500);
  expect(await firstPayment).toBe(false);
  expect(ask).toHaveBeenCalledTimes(1);

  const thirdPayment = pay('10');
  await respond(2, 200);
  expect(await thirdPayment).toBe(true);
  expect(ask).toHaveBeenCalledTimes(2);
  // The third payment was accepted and nothing else is in flight, so the key is gone and the count
  // of questions stays at 2.
  const fourthPayment = pay('5');
  await respond(3, 200);
  expect(await fourthPayment).toBe(true);
  expect(ask).toHaveBeenCalledTimes(2);
});

const support = { successResponse: 'Saved', refusalMessages: 'Contact support team', showMessageAs: 'toast' } as const;

it.each<[SubmitOptions<string>, number, string, string]>([
  // Each case lists the options, the response status, the `Dialogs` method that should be called, and part of the
  // message.
  [support, 200, 'presentToast', 'Contact support team'],
  [support, 500, 'showAlert', 'The server did not answer. Please check whether it was saved'],
  [{ ...support, noResponseHint: 'See there.' }, 500, 'showAlert', 'The server did not answer. See there.'],
  [{ ...support, isIdempotent: true }, 500, 'presentToast', 'The server did not answer. Please try again.'],
])('with the options %o, a response of status %d is shown by %s: %s', async (options, status, method, message) => {
  const showMessage = vi.fn((..._: string[]) => Promise.resolve());
  // Drops the tone, the second argument, so that the cases compare only method and text.
  const recordCallsOf = (method: string) => (text: string) => showMessage(method, text);
  const dialogs = { showAlert: recordCallsOf('showAlert'), presentToast: recordCallsOf('presentToast') };
  TestBed.configureTestingModule({ providers: [{ provide: Dialogs, useValue: dialogs }] });
  vi.spyOn(TestBed.inject(Server), 'send').mockReturnValue(of(readReply({ status, text: 'No' })));

  // The fake `Dialogs` has no `presentLoader`, so the loader must be off.
  await TestBed.inject(ServerActions).submit(post('/save'), { ...options, loader: false });
  // `submit` doesn't wait for the message to be closed, but the dialog method has already been
  // called when it returns. Comparing the whole list also proves that there was just one message.
  expect(showMessage.mock.calls).toEqual([[method, expect.stringContaining(message)]]);
});

const saved = { successResponse: 'Saved' };

it.each<[string, SubmitOptions<string>, (string | undefined)[], string[]]>([
  // After its name and options, each case lists the server's responses to repeated requests (`undefined` for no
  // response) and the list methods that should be called.
  ['stays after a success', saved, ['Saved'], []],
  ['stays after `null` if everything but an error is a success', { successResponse: anyNonError() }, ['null'], []],
  ['is only marked as stale after a refusal', saved, ['Number taken'], ['markStale']],
  [
    'is refreshed if the success text is unknown',
    { successResponse: anySuccess() },
    ['Taken out'],
    ['markStale', 'ensureFresh'],
  ],
  [
    'is refreshed if an earlier attempt had no response',
    saved,
    [undefined, 'Exists'],
    ['reload', 'markStale', 'ensureFresh'],
  ],
])('a list %s', async (_, options, responses, expectedCalls) => {
  const showAlert = () => Promise.resolve();
  TestBed.configureTestingModule({
    providers: [
      { provide: Dialogs, useValue: { showAlert } },
      { provide: Questions, useValue: { ask: () => Promise.resolve({}) } },
    ],
  });
  const calls: string[] = [];
  const list = {
    reload: () => void calls.push('reload'),
    markStale: () => void calls.push('markStale'),
    // `push` returns the new length, which is at least 1, so this records the call and resolves to
    // `false`.
    ensureFresh: () => Promise.resolve(!calls.push('ensureFresh')),
  };
  // Registers the list as open, without which `sendAll` would leave it alone. `inject` and
  // `effect` need the injection context.
  TestBed.runInInjectionContext(() => followListUpdates(list));
  // Runs the effect once with the update that was already set, which must not touch the list.
  TestBed.tick();
  for (const text of responses) {
    const reply = readReply(text === undefined ? { status: 504, text: '' } : { status: 200, text });
    vi.spyOn(TestBed.inject(Server), 'send').mockReturnValue(of(reply));
    await TestBed.inject(ServerActions).submit(post('/save'), { ...options, loader: false });
    // Run the effect after each response. The signal holds only the latest update, so in the last
    // case the `reload` after the 504 would be lost behind the refresh that follows the refusal.
    TestBed.tick();
  }
  expect(calls).toEqual(expectedCalls);
});
