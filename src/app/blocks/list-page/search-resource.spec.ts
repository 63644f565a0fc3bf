import { TestBed } from '@angular/core/testing';
import { Dialogs } from '@app/services/dialogs';
import { get, post, Request } from '@app/services/server/request';
import { readReply, Reply, Server } from '@app/services/server/server';
import { of, Subject } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { SearchResource, searchResource, SearchOptions } from './search-resource';

interface Card {
  imei: string;
  message?: string;
}

let cards: SearchResource<Card>;
let asked: { body?: unknown; answer: (value: unknown) => void }[];
let said: string[];

beforeEach(() => {
  [asked, said] = [[], []];
  const reply = ({ body }: Request) => {
    const replies = new Subject<Reply>();
    asked.push({ body, answer: value => replies.next(readReply({ status: 200, text: JSON.stringify(value) })) });
    return replies;
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Server, useValue: { reply } },
      { provide: Dialogs, useValue: { showConfirm: async (text: string) => void said.push(text) } },
    ],
  });
});

/** A list above which cards are searched for by their IMEI. */
function open(options: Partial<SearchOptions<Card, 'imei'>> = {}) {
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

function answer(value: unknown) {
  asked.at(-1)!.answer(value);
  TestBed.tick();
}

const imeis = () => cards.value().map(({ imei }) => imei);
const fullList = () => get('/all');

it('asks only when told to, and loads what is in sight again after a change', () => {
  open();
  expect(asked).toHaveLength(0);
  search('1');
  answer([{ imei: '1', message: '' }]);
  cards.setEntry('imei', '2');
  cards.reload();
  TestBed.tick();
  expect([imeis(), cards.loading()]).toEqual([['1'], true]);
  expect(asked.map(({ body }) => body)).toEqual([{ imei: '1' }, { imei: '1' }]);
});

it.each([
  [undefined, ['1'], []],
  ['stay', ['1'], ['1']],
  ['go', [], []],
] as const)('keeps the rows of the search before as told: %s', (previousRows, meanwhile, afterwards) => {
  open({ previousRows, nothingFoundMessage: 'No such card' });
  search('1');
  answer([{ imei: '1' }]);
  search('2');
  expect(imeis()).toEqual(meanwhile);
  answer([]);
  expect([imeis(), cards.foundNothing()]).toEqual([afterwards, true]);
  expect(said).toEqual(['No such card']);
});

it('has the full list before a search and after it', () => {
  open({ fullList, previousRows: 'stay', nothingFoundMessage: 'No such card' });
  answer([{ imei: '1' }, { imei: '2' }]);
  search('3');
  answer([]);
  // Nobody reads twice that nothing was found.
  cards.reload();
  TestBed.tick();
  answer([{ imei: '1' }]);
  expect([imeis(), cards.isSearchResult(), said]).toEqual([['1'], false, ['No such card']]);

  search('2');
  answer([{ imei: '2' }]);
  expect(cards.isSearchResult()).toBe(true);
  cards.clear();
  TestBed.tick();
  answer([]);
  expect([imeis(), cards.isSearchResult(), cards.entries.imei, said]).toEqual([[], false, '', ['No such card']]);
});

it.each([[[{ imei: '1', message: 'Invalid IMEI' }]], [{ message: 'Invalid IMEI' }], ['Invalid IMEI']])(
  'tells a refusal that comes as %o, and shows nothing as found',
  refusal => {
    open();
    search('1');
    answer(refusal);
    expect(said).toEqual(['Invalid IMEI']);
    expect([cards.loaded(), cards.loading(), cards.failed()]).toEqual([false, false, false]);
  },
);

it('offers another try when the full list is refused', () => {
  open({ fullList });
  answer({ message: 'Session expired' });
  expect([said, cards.failed()]).toEqual([['Session expired'], true]);
  cards.reload();
  TestBed.tick();
  answer([{ imei: '1' }]);
  expect([imeis(), cards.failed()]).toEqual([['1'], false]);
});

it('takes any other answer for a failure, which another try can mend', () => {
  open({ fullList });
  answer([{ imei: '1' }]);
  search('2');
  answer({ imei: '2' });
  expect([cards.failed(), imeis()]).toEqual([true, ['1']]);
  cards.reload();
  TestBed.tick();
  expect(asked.at(-1)!.body).toEqual({ imei: '2' });
  answer([]);
  expect([cards.loaded(), cards.failed()]).toEqual([true, false]);
});

it('leads from choice to choice, and lets go of all that hangs on a new one', () => {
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
  expect(bills.fields.map(({ isOpen }) => isOpen())).toEqual([true, false, false]);
  enter('provider', 'A');
  enter('plan', 'plan 1');
  enter('account', 'account 2');
  enter('provider', 'B');
  expect(loaded).toEqual(['plan of A', 'account of plan 1', 'plan of B']);
  expect(asked.at(-1)!.body).toEqual({ provider: 'B', plan: '', account: '' });
  enter('provider', '');
  expect([bills.fields.map(({ isOpen }) => isOpen()), asked.length]).toEqual([[true, false, false], 4]);
});
