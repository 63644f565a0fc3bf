import { Question } from '@app/blocks/questions';
import { StagedDevice } from '../../shared/cards/card-stages';
import { validateSimNumbers } from '../../shared/cards/esim-device';

const confirmStatusUpdate: Question = {
  header: 'Update ',
  message: 'Do you want to update IMEI Status?',
  okLabel: 'yes',
};

/**
 * Returns a `refusal` message if the card's status can't be changed. Otherwise, returns the `questions` to ask the user
 * before changing it, if any.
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
