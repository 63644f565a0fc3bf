import { expect, it } from 'vitest';
import { StagedDevice } from '../../shared/cards/card-stages';
import { statusChange } from './card-status';

const card = { sim1: '1', sim2: '2', provider2: 'Intalia', cardstatus: '', cardactivationdate: '' };
const active = { cardstatus: 'Active', cardactivationdate: '2026-01-01' };

it.each([
  [{ ...card, sim1: '', cardstatus: 'Active' }, 'Update Sim No before updating Card Status'],
  [{ ...card, ...active, cardstatus: '' }, 'Already Activated This IMEI No'],
  [{ ...card, ...active, cardstatus: '', sim2: '' }, 'Already Activated This IMEI No'],
  [{ ...card, sim2: ',' }, ['It has only one SIM']],
  [{ ...card, sim2: '', provider2: undefined }, ['It has only one SIM']],
  [{ ...card, ...active, sim2: '' }, ['It has only one SIM', 'yes']],
  [{ ...card, ...active }, ['yes']],
  [card, []],
  [{ ...card, sim2: '', provider2: '' }, []],
])('a card with %o can change its status: %o', (card, answer) => {
  const { refusal, questions } = statusChange(card as StagedDevice);
  expect(refusal ?? questions!.map(({ ok }) => ok)).toEqual(answer);
});
