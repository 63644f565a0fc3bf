import { StagedDevice } from '../../shared/cards/card-stages';
import { checkSimNumbers } from '../../shared/cards/esim-device';

const update = { header: 'Update ', message: 'Do you want to update IMEI Status?', ok: 'yes' };

/** Why a card can't get a new status, or what is asked before. */
export function statusChange(device: StagedDevice) {
  const { cardstatus, cardactivationdate } = device;
  const { refusal, ask } = checkSimNumbers(device);
  if (refusal) return { refusal };
  if (cardactivationdate && !cardstatus) return { refusal: 'Already Activated This IMEI No' };
  return { questions: [...(ask ? [ask] : []), ...(cardstatus ? [update] : [])] };
}
