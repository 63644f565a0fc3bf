import { expect, it } from 'vitest';
import { StagedDevice } from '../../shared/cards/card-stages';
import { statusChange } from './card-status';

const card = { sim1: '1', sim2: '2', provider2: 'Intalia', cardstatus: '', cardactivationdate: '' };

it.each([
  [{ ...card, sim1: '', cardstatus: 'Active' }, { refusal: 'Update Sim No before updating Card Status' }],
  [{ ...card, sim2: ',' }, { refusal: 'Update Sim No before updating Card Status' }],
  [{ ...card, sim2: '', provider2: undefined }, { refusal: 'Update Sim No before updating Card Status' }],
  [{ ...card, cardstatus: 'Active', cardactivationdate: '2026-01-01' }, { ask: true }],
  [{ ...card, cardactivationdate: '2026-01-01' }, { refusal: 'Already Activated This IMEI No' }],
  [card, {}],
  [{ ...card, sim2: '', provider2: '' }, {}],
])('a card with %o can change its status: %o', (card, answer) => {
  expect(statusChange(card as StagedDevice)).toEqual(answer);
});
