/*
 * Translates between HTTP and the values that route handlers work with. Answers get a content type
 * that depends on their kind, and request bodies become parsed JSON, plain text or an object of
 * form fields.
 */
import type { FastifyReply } from 'fastify';
import { Content } from './routes.ts';

export function sendResponse(reply: FastifyReply, answer: unknown) {
  if (answer instanceof Content) return reply.type(answer.type).send(answer.data);
  if (typeof answer === 'string') return reply.type('text/plain; charset=utf-8').send(answer);
  return reply.type('application/json; charset=utf-8').send(JSON.stringify(answer));
}

export async function parseBody(type = '', body: Buffer): Promise<unknown> {
  if (!type.startsWith('multipart/form-data')) return parse(body.toString());
  // `Response` does the multipart parsing, and needs the original content type because that
  // contains the boundary between the parts.
  const form = await new Response(new Uint8Array(body), { headers: { 'content-type': type } }).formData();
  const fields: Record<string, unknown> = {};
  // `keys()` repeats a name for each of its values, so the set avoids reading them twice. Repeated
  // fields become an array.
  for (const key of new Set(form.keys())) {
    const values = await Promise.all(form.getAll(key).map(readPart));
    fields[key] = values.length > 1 ? values : values[0];
  }
  return fields;
}

const readPart = async (part: FormDataEntryValue) => {
  if (typeof part === 'string') return parse(part);
  return part.type.startsWith('application/json') ? parse(await part.text()) : part;
};

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
