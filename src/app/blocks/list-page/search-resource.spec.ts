import { TestBed } from '@angular/core/testing';
import { Dialogs } from '@app/services/dialogs';
import { get, post, Request } from '@app/services/server/request';
import { readReply, Reply, Server } from '@app/services/server/server';
import { of, Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { SearchResource, searchResource, SearchOptions } from './search-resource';

interface Card {
  imei: string;
  message?: string;
}

let cards: SearchResource<Card>;
let requests: { body?: unknown; respond: (value: unknown) => void }[];
let messages: string[];

beforeEach(() => {
  requests = [];
  messages = [];
  vi.spyOn(console, 'warn').mockReturnValue();
  const reply = ({ body }: Request) => {
    const replies = new Subject<Reply>();
    requests.push({ body, respond: value => replies.next(readReply({ status: 200, text: JSON.stringify(value) })) });
    return replies;
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Server, useValue: { send: reply } },
      { provide: Dialogs, useValue: { showAlert: async (text: string) => void messages.push(text) } },
    ],
  });
});

/** Creates a list of cards that can be searched by IMEI. */
function createSearch(options: Partial<SearchOptions<Card, 'imei'>> = {}) {
  cards = TestBed.runInInjectionContext(() =>
    searchResource<Card, 'imei'>({
      fields: { imei: 'IMEI' },
      request: ({ imei }) => post('/cards', { imei }),
      ...options,
    }),
  );
  TestBed.tick();
}

function search(imei: string) {
  cards.setEntry('imei', imei);
  cards.search();
  TestBed.tick();
}

function respond(value: unknown) {
  requests.at(-1)!.respond(value);
  TestBed.tick();
}

const shownImeis = () => cards.value().map(({ imei }) => imei);
const fullListRequest = () => get('/all');

it('a search is only sent on request, and a reload repeats it for the rows that are shown', () => {
  createSearch();
  expect(requests).toHaveLength(0);
  search('1');
  respond([{ imei: '1', message: '' }]);
  cards.setEntry('imei', '2');
  cards.reload();
  TestBed.tick();
  expect([shownImeis(), cards.loading()]).toEqual([['1'], true]);
  expect(requests.map(({ body }) => body)).toEqual([{ imei: '1' }, { imei: '1' }]);
});

it.each([
  [undefined, ['1'], []],
  ['resultsFound', ['1'], ['1']],
  ['searchStarts', [], []],
] as const)(
  'with keepRowsUntil = %s, a search keeps or removes the rows of the last one',
  (keepRowsUntil, rowsWhileLoading, rowsAfterwards) => {
    createSearch({ keepRowsUntil, nothingFoundMessage: 'No such card' });
    search('1');
    respond([{ imei: '1' }]);
    search('2');
    expect(shownImeis()).toEqual(rowsWhileLoading);
    respond([]);
    expect([shownImeis(), cards.foundNothing()]).toEqual([rowsAfterwards, true]);
    expect(messages).toEqual(['No such card']);
  },
);

it('the full list is shown before a search and after a search without results', () => {
  createSearch({ fullListRequest, keepRowsUntil: 'resultsFound', nothingFoundMessage: 'No such card' });
  respond([{ imei: '1' }, { imei: '2' }]);
  search('3');
  respond([]);
  // The reload fetches the full list instead of repeating the search, so the message isn't shown again.
  cards.reload();
  TestBed.tick();
  respond([{ imei: '1' }]);
  expect([shownImeis(), cards.isSearchResult(), messages]).toEqual([['1'], false, ['No such card']]);

  search('2');
  respond([{ imei: '2' }]);
  expect(cards.isSearchResult()).toBe(true);
  cards.clear();
  TestBed.tick();
  respond([]);
  expect([shownImeis(), cards.isSearchResult(), cards.entries.imei, messages]).toEqual([
    [],
    false,
    '',
    ['No such card'],
  ]);
});

it.each([[[{ imei: '1', message: 'Invalid IMEI' }]], [{ message: 'Invalid IMEI' }], ['Invalid IMEI']])(
  'the message of the refusal %o is shown, and no rows',
  refusal => {
    createSearch();
    search('1');
    respond(refusal);
    expect(messages).toEqual(['Invalid IMEI']);
    expect([cards.loaded(), cards.loading(), cards.failed()]).toEqual([false, false, false]);
  },
);

it('the user can try again if the full list is refused', () => {
  createSearch({ fullListRequest });
  respond({ message: 'Session expired' });
  expect([messages, cards.failed()]).toEqual([['Session expired'], true]);
  cards.reload();
  TestBed.tick();
  respond([{ imei: '1' }]);
  expect([shownImeis(), cards.failed()]).toEqual([['1'], false]);
});

it('the user can try again after an unexpected response', () => {
  createSearch({ fullListRequest });
  respond([{ imei: '1' }]);
  search('2');
  respond({ imei: '2' });
  expect([cards.failed(), shownImeis()]).toEqual([true, ['1']]);
  cards.reload();
  TestBed.tick();
  expect(requests.at(-1)!.body).toEqual({ imei: '2' });
  respond([]);
  expect([cards.loaded(), cards.failed()]).toEqual([true, false]);
});

it('fields appear when the choice before them is made, and are cleared when it changes', () => {
  const loaded: string[] = [];
  const choices = (name: string) => (entries: Record<string, string>) => {
    loaded.push(`${name} of ${entries[name === 'plan' ? 'provider' : 'plan']}`);
    return of([`${name} 1`, `${name} 2`]);
  };
  const bills = TestBed.runInInjectionContext(() =>
    searchResource<Card, 'provider' | 'plan' | 'account'>({
      fields: {
        provider: { label: 'Provider', required: true, choices: () => of(['A', 'B']) },
        plan: { label: 'Plan', dependsOn: 'provider', choices: choices('plan') },
        account: { label: 'Account', dependsOn: 'plan', choices: choices('account') },
      },
      request: entries => post('/bills', { ...entries }),
      searchOnChange: true,
    }),
  );
  const enter = (name: 'provider' | 'plan' | 'account', value: string) => {
    bills.setEntry(name, value);
    TestBed.tick();
  };
  TestBed.tick();
  expect(bills.fields.map(({ isVisible }) => isVisible())).toEqual([true, false, false]);
  enter('provider', 'A');
  enter('plan', 'plan 1');
  enter('account', 'account 2');
  enter('provider', 'B');
  expect(loaded).toEqual(['plan of A', 'account of plan 1', 'plan of B']);
  expect(requests.at(-1)!.body).toEqual({ provider: 'B', plan: '', account: '' });
  enter('provider', '');
  expect([bills.fields.map(({ isVisible }) => isVisible()), requests.length]).toEqual([[true, false, false], 4]);
});
