/*
 * Runs `validateStatusChange` on a table of cards and checks what the user would see: the refusal,
 * or the button labels of the questions in order.
 */
import { expect, it } from 'vitest';
import { StagedDevice } from '../../shared/cards/card-stages';
import { validateStatusChange } from './card-status';

/**
 * The base card has two SIMs and was never activated, so it passes without a question.
 */
const card = { sim1: '1', sim2: '2', provider2: 'Intalia', cardstatus: '', cardactivationdate: '' };
const activation = { cardstatus: 'Active', cardactivationdate: '2026-01-01' };

it.each([
  [{ ...card, sim1: '', cardstatus: 'Active' }, 'Update Sim No before updating Card Status'],
  [{ ...card, ...activation, cardstatus: '' }, 'Already Activated This IMEI No'],
  [{ ...card, ...activation, cardstatus: '', sim2: '' }, 'Already Activated This IMEI No'],
  [{ ...card, sim2: ',' }, ['It has only one SIM']],
  [{ ...card, sim2: '', provider2: undefined }, ['It has only one SIM']],
  [{ ...card, ...activation, sim2: '' }, ['It has only one SIM', 'yes']],
  [{ ...card, ...activation }, ['yes']],
  [card, []],
  [{ ...card, sim2: '', provider2: '' }, []],
])('before the status of %o changes, the user reads %o', (card, refusalOrButtons) => {
  const { refusal, questions } = validateStatusChange(card as StagedDevice);
  // A refusal comes without `questions`, so `??` picks whichever exists. An empty array means
  // there's nothing to ask.
  expect(refusal ?? questions!.map(({ okLabel }) => okLabel)).toEqual(refusalOrButtons);
});
