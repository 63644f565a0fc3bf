import { StagedDevice } from '../../shared/cards/card-stages';
import { filled } from '../../shared/cards/esim-device';

/** Whether a card can get a new status: at once, after a question since it has one, or why not. */
export function statusChange({ sim1, sim2, cardstatus, cardactivationdate }: StagedDevice) {
  if (!filled(sim1) || !filled(sim2)) return { refusal: 'Update Sim No before updating Card Status' };
  if (cardstatus) return { ask: true };
  return cardactivationdate ? { refusal: 'Already Activated This IMEI No' } : {};
}
