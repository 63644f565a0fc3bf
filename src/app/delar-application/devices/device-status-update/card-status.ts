import { StagedDevice } from '../../shared/cards/card-stages';
import { validateSimNumbers } from '../../shared/cards/esim-device';

const update = { header: 'Update ', message: 'Do you want to update IMEI Status?', ok: 'yes' };

/**
 * Returns why the status of a card can't be changed, or the questions that the user must confirm before changing it.
 */
export function statusChange(device: StagedDevice) {
  const { cardstatus, cardactivationdate } = device;
  const { refusal, confirmation } = validateSimNumbers(device);
  if (refusal) return { refusal };
  if (cardactivationdate && !cardstatus) return { refusal: 'Already Activated This IMEI No' };
  return { questions: [...(confirmation ? [confirmation] : []), ...(cardstatus ? [update] : [])] };
}
