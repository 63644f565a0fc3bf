import { Question } from '@app/blocks/questions';
import { StagedDevice } from '../../shared/cards/card-stages';
import { validateSimNumbers } from '../../shared/cards/esim-device';

const confirmStatusUpdate: Question = {
  header: 'Update ',
  message: 'Do you want to update IMEI Status?',
  okLabel: 'yes',
};

/**
 * Returns why the status of a card can't be changed, or the questions that the user must confirm before changing it.
 */
export function validateStatusChange(device: StagedDevice) {
  const { cardstatus, cardactivationdate } = device;
  const { refusal, confirmation } = validateSimNumbers(device);
  if (refusal) return { refusal };
  if (cardactivationdate && !cardstatus) return { refusal: 'Already Activated This IMEI No' };

  const questions: Question[] = [];
  if (confirmation) questions.push(confirmation);
  if (cardstatus) questions.push(confirmStatusUpdate);
  return { questions };
}
