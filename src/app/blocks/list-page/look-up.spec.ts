import { TestBed } from '@angular/core/testing';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Subject } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { LookUp, lookUp } from './look-up';

interface Card {
  imei: string;
  message?: string;
}

let typed: string;
let cards: LookUp<Card>;
let asked: { body: unknown; answer: (value: unknown) => void }[];
let said: string[];

beforeEach(() => {
  [typed, asked, said] = ['1', [], []];
  const ask = ({ body }: { body: unknown }, read: (value: unknown) => unknown) => {
    const reply = new Subject<unknown>();
    asked.push({ body, answer: value => reply.next(read(value) ?? null) });
    return reply;
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Server, useValue: { ask } },
      { provide: Dialogs, useValue: { showConfirm: async (text: string) => void said.push(text) } },
    ],
  });
  cards = TestBed.runInInjectionContext(() => lookUp<Card>(() => post('/cards', { imei: typed })));
  TestBed.tick();
});

function search() {
  cards.search();
  TestBed.tick();
}

it('asks only when told to, and keeps the list while the same search runs again', () => {
  expect(asked).toHaveLength(0);
  search();
  asked[0].answer([{ imei: '1', message: '' }]);
  search();
  expect(cards.value()).toHaveLength(1);
  expect(cards.loading()).toBe(true);

  typed = '2';
  search();
  expect(cards.value()).toEqual([]);
  expect(asked.map(({ body }) => body)).toEqual([{ imei: '1' }, { imei: '1' }, { imei: '2' }]);
});

it.each([[[{ imei: '1', message: 'Invalid IMEI' }]], [{ message: 'Invalid IMEI' }]])(
  'tells a refusal that comes as %o, and shows nothing as found',
  refusal => {
    search();
    asked[0].answer(refusal);
    TestBed.tick();
    expect(said).toEqual(['Invalid IMEI']);
    expect([cards.known(), cards.loading(), cards.failed()]).toEqual([false, false, false]);
  },
);

it('takes any other answer for a failure, which another try can mend', () => {
  search();
  asked[0].answer('<p>');
  expect(cards.failed()).toBe(true);
  cards.reload();
  asked[1].answer([]);
  expect([cards.known(), cards.failed()]).toEqual([true, false]);
});
