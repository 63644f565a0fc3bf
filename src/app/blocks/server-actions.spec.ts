import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { readReply, Reply, Server } from '@app/services/server/server';
import { ServerActions, SubmitOptions, anySuccess, reloadWhenStale } from './server-actions';
import { Questions } from './questions';

it('asks before each further payment while one is open, also where another was accepted meanwhile', async () => {
  const shown = () => Promise.resolve(() => Promise.resolve());
  const dialogs = { showConfirm: shown, presentLoader: shown };
  const ask = vi.fn(() => Promise.resolve({}));
  TestBed.configureTestingModule({
    providers: [
      { provide: Dialogs, useValue: dialogs },
      { provide: Questions, useValue: { ask } },
    ],
  });
  const replies: Subject<Reply>[] = [];
  vi.spyOn(TestBed.inject(Server), 'reply').mockImplementation((() => {
    replies.push(new Subject());
    return replies.at(-1)!;
  }) as Server['reply']);
  const answers = TestBed.inject(ServerActions);
  const pay = (amount: string) => answers.submit(post('/pay', { amount }), { accepted: 'Saved', paymentFor: '7' });
  const answer = async (at: number, status: number) => {
    await vi.waitFor(() => expect(replies.length).toBeGreaterThan(at));
    replies[at].next(readReply({ status, text: 'Saved' }));
    replies[at].complete();
  };

  const first = pay('50');
  const second = pay('20');
  await answer(1, 200);
  expect(await second).toBe(true);
  await answer(0, 500);
  expect(await first).toBe(false);
  expect(ask).toHaveBeenCalledTimes(1);

  const third = pay('10');
  await answer(2, 200);
  expect(await third).toBe(true);
  expect(ask).toHaveBeenCalledTimes(2);
  const fourth = pay('5');
  await answer(3, 200);
  expect(await fourth).toBe(true);
  expect(ask).toHaveBeenCalledTimes(2);
});

const support = { accepted: 'Saved', refused: 'Contact support team', showAs: 'toast' } as const;

it.each<[SubmitOptions<string>, number, string, string]>([
  // What the server answers, how people hear of it, and what they read.
  [support, 200, 'presentToast', 'Contact support team'],
  [support, 500, 'showConfirm', 'The server did not answer. Please check whether it was saved'],
  [{ ...support, howToCheck: 'See there.' }, 500, 'showConfirm', 'The server did not answer. See there.'],
  [{ ...support, safeToRepeat: true }, 500, 'presentToast', 'The server did not answer. Please try again.'],
])('expecting %o, an answer of status %d is told by %s: %s', async (expected, status, by, text) => {
  const shown = vi.fn((..._: string[]) => Promise.resolve());
  const telling = (name: string) => (text: string) => shown(name, text);
  const dialogs = { showConfirm: telling('showConfirm'), presentToast: telling('presentToast') };
  TestBed.configureTestingModule({ providers: [{ provide: Dialogs, useValue: dialogs }] });
  vi.spyOn(TestBed.inject(Server), 'reply').mockReturnValue(of(readReply({ status, text: 'No' })));

  await TestBed.inject(ServerActions).submit(post('/save'), { ...expected, loader: false });
  expect(shown.mock.calls).toEqual([[by, expect.stringContaining(text)]]);
});

const saved = { accepted: 'Saved' };

it.each<[string, SubmitOptions<string>, (string | undefined)[], string[]]>([
  // The server's responses to the same request, `undefined` for none, and what they do to the list.
  ['stays after a success', saved, ['Saved'], []],
  ['only counts as old after a rejection', saved, ['Number taken'], ['markStale']],
  [
    'is refreshed if the success text is not known',
    { accepted: anySuccess() },
    ['Taken out'],
    ['markStale', 'ensureFresh'],
  ],
  [
    'is refreshed if the request before had no response',
    saved,
    [undefined, 'Exists'],
    ['reload', 'markStale', 'ensureFresh'],
  ],
])('a list %s', async (_, expected, responses, reloads) => {
  const shown = () => Promise.resolve();
  TestBed.configureTestingModule({
    providers: [
      { provide: Dialogs, useValue: { showConfirm: shown } },
      { provide: Questions, useValue: { ask: () => Promise.resolve({}) } },
    ],
  });
  const calls: string[] = [];
  const note = (call: string) => () => void calls.push(call);
  const list = {
    reload: note('reload'),
    markStale: note('markStale'),
    ensureFresh: () => Promise.resolve(!calls.push('ensureFresh')),
  };
  TestBed.runInInjectionContext(() => reloadWhenStale(list));
  TestBed.tick();
  for (const text of responses) {
    const reply = readReply(text === undefined ? { status: 504, text: '' } : { status: 200, text });
    vi.spyOn(TestBed.inject(Server), 'reply').mockReturnValue(of(reply));
    await TestBed.inject(ServerActions).submit(post('/save'), { ...expected, loader: false });
    TestBed.tick();
  }
  expect(calls).toEqual(reloads);
});
