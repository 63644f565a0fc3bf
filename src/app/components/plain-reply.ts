import { parseJson } from '@app/services/json';

/** Where a server's yes is any plain text, it explains a no in a record: that is no reply to go by. */
export const plainReply = (reply: string | null) => (typeof parseJson<unknown>(reply) === 'object' ? null : reply);
