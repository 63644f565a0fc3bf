import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { CompanySettings } from './login-response';
import { Rights } from './rights';
import { Session } from './session';

it.each([
  [undefined, 14, 'Live Track'],
  [null, 14, 'Live Track'],
  ['{"ASSETS":["Immobilize"],"CAR":["Trip"]}', 2, 'Immobilize'],
  ['{"ASSETS":["Immobilize"],"BUS":["Trip"]}', 1, 'Trip'],
  ['{"ASSETS":["Immobilize"],"Bus":["Trip"]}', 1, 'Trip'],
  ['{"CAR":["Trip"],"ASSETS":null}', 0, undefined],
  ['{}', 0, undefined],
  ['{"ASSETS":"Live Track,Trip"}', 14, 'Live Track'],
  ['["Live Track"]', 14, 'Live Track'],
])('with the card menu %s a bus has %i actions, first "%s"', (cardmenu, count, first) => {
  TestBed.inject(Session).write('loginData', [{}, { cardmenu } as CompanySettings]);
  const actions = TestBed.inject(Rights).cardActions('BUS');
  expect([actions.length, actions[0]]).toEqual([count, first]);
  expect(actions.includes('Watch mode')).toBe(actions.includes('Immobilize'));
});
