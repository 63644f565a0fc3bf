import { parseJson } from '@app/services/json';

const emptyReplyMessage = 'Empty response from device. Please try after sometime';
const invalidReplyMessage = 'Invalid response. Please try after sometime.';

/**
 * Returns an error message if the device has not carried out a command, otherwise `undefined`. `reply` is `null` if the
 * request failed.
 */
export function findReplyError(reply: string | null, model: string, successTexts: string[]) {
  if (reply === null) return emptyReplyMessage;
  // Devices of this model have no success text: any reply is a success, except an error record of the command service.
  if (model === 'TK003') return parseJson(reply) instanceof Object ? invalidReplyMessage : undefined;
  if (['', 'null', 'noresponse'].includes(reply)) return emptyReplyMessage;
  if (successTexts.some(text => reply.includes(text))) return undefined;
  return invalidReplyMessage;
}
