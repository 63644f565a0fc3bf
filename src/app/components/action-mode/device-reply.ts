import { parseJson } from '@app/services/json';

const noReply = 'Empty response from device. Please try after sometime';
const invalid = 'Invalid response. Please try after sometime.';

/** Why a device's reply is no success; nothing when the device has obeyed. */
export function refusalOf(reply: string | null, model: string, successes: string[]) {
  if (reply === null) return noReply;
  // This model has no words of its own for a yes: that it replies is enough.
  if (model === 'TK003') return parseJson(reply) instanceof Object ? invalid : undefined;
  if (['', 'null', 'noresponse'].includes(reply)) return noReply;
  if (successes.some(text => reply.includes(text))) return undefined;
  return invalid;
}
