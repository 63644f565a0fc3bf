import { StagedDevice } from '../../shared/cards/card-stages';
import { lacksSimNo } from '../../shared/cards/esim-device';

/** Whether a card can get a new status: at once, after a question since it has one, or why not. */
export function statusChange(device: StagedDevice) {
  const { cardstatus, cardactivationdate } = device;
  if (lacksSimNo(device)) return { refusal: 'Update Sim No before updating Card Status' };
  if (cardstatus) return { ask: true };
  return cardactivationdate ? { refusal: 'Already Activated This IMEI No' } : {};
}
