import { parseJson } from '@app/services/json';

export const modelWithoutSuccessTexts = 'TK003';

const emptyReplyMessage = 'Empty response from device. Please try after sometime';
const invalidReplyMessage = 'Invalid response. Please try after sometime.';

/**
 * Returns an error message if a device's reply doesn't count as a success, otherwise `undefined`. `reply` is `null` if
 * we didn't get a usable response.
 */
export function findReplyError(reply: string | null, model: string, successTexts: string[]) {
  if (reply === null) return emptyReplyMessage;
  if (model === modelWithoutSuccessTexts) {
    // This model has no success texts, so any reply counts as a success, except a JSON error from the command service.
    const isErrorRecord = parseJson(reply) instanceof Object;
    return isErrorRecord ? invalidReplyMessage : undefined;
  }
  if (['', 'null', 'noresponse'].includes(reply)) return emptyReplyMessage;
  if (successTexts.some(text => reply.includes(text))) return undefined;
  return invalidReplyMessage;
}
