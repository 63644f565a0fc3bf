import type { Contact, Entry, Ticket } from '@app/fleet/tickets/helpdesk';
import { Content, HttpError, type RequestData, type Routes } from '../routes.ts';
import { daysFromNow } from '../dates.ts';

/** Of the app's settings. */
const credential = 'Basic RGVtb0hlbHBkZXNrS2V5MDAwMDE6YXBwbGU=';
const pageLength = 30;

type FiledTicket = Ticket & { id: number; requester_id: number; conversation: Entry[] };

/** The helpdesk of the support tickets. It knows 31 companies, and "acme" is on the second page. */
export function helpdesk({ helpdesk }: Routes) {
  const contacts: Contact[] = Array.from({ length: 30 }, (_, i) => ({ id: 700 + i, name: `customer${i + 1}` }));
  contacts.push({ id: 731, name: 'ACME' });
  const files: Content[] = [
    new Content('image/svg+xml', picture),
    new Content('audio/wav', Buffer.from(beep(), 'latin1')),
  ];

  const time = (days: number) => `${daysFromNow(days).toISOString().slice(0, 19)}Z`;
  const ticket = (id: number, subject: string, status: number, conversation: Entry[]): FiledTicket => {
    const times = { created_at: time(id - 20), updated_at: time(-1) };
    return { id, subject, status, ...times, requester_id: 731, conversation };
  };
  const said = (body: string): Entry => ({ author: 'Helpdesk', body, created_at: time(-1) });
  const tickets = [
    ticket(12, 'Vehicle shows no position', 2, [said('We have received your ticket.')]),
    ticket(
      5,
      'Fuel sensor reads too low',
      4,
      Array.from({ length: 65 }, (_, i) => said(`Reading ${i + 1} was compared.`)),
    ),
    ticket(9, 'Where does the cable go?', 3, [
      said('<p onclick="alert()">Please look at the picture,<br>and listen.</p>'),
    ]),
    ticket(14, 'Invoice for March', 5, []),
  ];
  const attached = (host: string): Entry => ({
    ...said('.'),
    attachments: [
      { name: 'cable.svg', content_type: 'image/svg+xml', url: `http://${host}/helpdesk/files/0` },
      { name: 'beep.wav', content_type: 'audio/wav', url: `http://${host}/helpdesk/files/1` },
    ],
  });

  const known =
    <Body, Answer>(handler: (asked: RequestData<Body>) => Answer) =>
    (asked: RequestData<Body>) => {
      if (asked.headers.authorization !== credential) throw new HttpError(401);
      return handler(asked);
    };
  const page = <T>(all: T[], { page = '1' }: Record<string, string>) =>
    all.slice((Number(page) - 1) * pageLength, Number(page) * pageLength);
  const find = (id: string) => {
    const found = tickets.find(ticket => String(ticket.id) === id);
    if (!found) throw new HttpError(404);
    return found;
  };
  const listed = ({ conversation: _, ...ticket }: FiledTicket) => ticket;

  helpdesk.get(
    '/api/v2/contacts',
    known(({ query }) => page(contacts, query)),
  );

  helpdesk.post<'name' | 'email' | 'mobile'>(
    '/api/v2/contacts',
    known(({ body }) => {
      const contact = { id: 700 + contacts.length + 1, ...body };
      contacts.push(contact);
      return contact;
    }),
  );

  helpdesk.get(
    '/api/v2/tickets',
    known(({ query }) =>
      page(
        tickets.filter(({ requester_id }) => String(requester_id) === query.requester_id),
        query,
      ).map(listed),
    ),
  );

  helpdesk.post<{ subject: string; description: string; requester_id: number; status: number }>(
    '/api/v2/tickets',
    known(({ body }) => {
      const id = Math.max(...tickets.map(({ id }) => id)) + 1;
      const conversation = [said('We have received your ticket.')];
      const filed = { ...body, id, created_at: time(0), updated_at: time(0), conversation };
      tickets.push(filed);
      return listed(filed);
    }),
  );

  helpdesk.get(
    '/api/v2/tickets/:id/conversations',
    known(({ params, query, headers }) => {
      const { id, conversation } = find(params.id);
      return page(id === 9 ? [conversation[0], attached(headers.host), ...conversation.slice(1)] : conversation, query);
    }),
  );

  helpdesk.post<{ body: string; 'attachments[]'?: File | File[] }>(
    '/api/v2/tickets/:id/reply',
    known(async ({ params, body, headers }) => {
      const { id, conversation } = find(params.id);
      const attachments = await Promise.all(
        [body['attachments[]'] ?? []].flat().map(async file => {
          const at = files.push(new Content(file.type, Buffer.from(await file.arrayBuffer()))) - 1;
          return { name: file.name, content_type: file.type, url: `http://${headers.host}/helpdesk/files/${at}` };
        }),
      );
      conversation.push({ author: 'You', body: String(body.body), created_at: time(0), attachments });
      return { ticket_id: id };
    }),
  );

  /** Pictures and players cannot send a credential. */
  helpdesk.get('/files/:at', ({ params }) => {
    const file = files[Number(params.at)];
    if (!file) throw new HttpError(404);
    return file;
  });
}

const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="480" height="320">
<rect width="480" height="320" fill="#e8ecf2"/>
<rect x="290" y="90" width="130" height="140" rx="10" fill="#3b4a5f"/>
<path d="M40 240C140 240 150 160 290 160" fill="none" stroke="#c62828" stroke-width="10"/>
</svg>`;

/** Half a second of a tone, eight bits a sample. */
function beep() {
  const rate = 8000;
  const four = (n: number) => String.fromCharCode(n & 255, (n >> 8) & 255, (n >> 16) & 255, n >> 24);
  const tone = Array.from({ length: rate / 2 }, (_, i) =>
    String.fromCharCode(128 + Math.round(40 * Math.sin(i / 3))),
  ).join('');
  const format = `${four(16)}\x01\0\x01\0${four(rate)}${four(rate)}\x01\0\x08\0`;
  return `RIFF${four(36 + tone.length)}WAVEfmt ${format}data${four(tone.length)}${tone}`;
}
