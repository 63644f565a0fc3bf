import type { FastifyReply } from 'fastify';
import { Content } from './routes.ts';

export function sendResponse(reply: FastifyReply, response: unknown) {
  if (response instanceof Content) return reply.type(response.type).send(response.data);
  if (typeof response === 'string') return reply.type('text/plain; charset=utf-8').send(response);
  return reply.type('application/json; charset=utf-8').send(JSON.stringify(response));
}

/**
 * Parses a request body that contains JSON, plain text or a multipart form. A form becomes an object with a property
 * for each field, and fields that occur more than once become arrays.
 */
export async function parseBody(contentType = '', body: Buffer): Promise<unknown> {
  if (!contentType.startsWith('multipart/form-data')) return parseJson(body.toString());
  const form = await new Response(new Uint8Array(body), { headers: { 'content-type': contentType } }).formData();
  const fields: Record<string, unknown> = {};
  for (const name of new Set(form.keys())) {
    const values = await Promise.all(form.getAll(name).map(parseFormPart));
    fields[name] = values.length > 1 ? values : values[0];
  }
  return fields;
}

const parseFormPart = async (part: FormDataEntryValue) => {
  if (typeof part === 'string') return parseJson(part);
  return part.type.startsWith('application/json') ? parseJson(await part.text()) : part;
};

/** Parses JSON, or returns the text unchanged if it isn't valid JSON. */
function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
