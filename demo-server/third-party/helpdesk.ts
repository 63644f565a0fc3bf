import type { Contact, Entry, Ticket } from '@app/fleet/tickets/helpdesk';
import { daysFromNow } from '../dates.ts';
import { Content, HttpError, type RequestData, type Routes } from '../routes.ts';

/** The helpdesk's credential from `public/settings.json`. */
const credential = 'Basic RGVtb0hlbHBkZXNrS2V5MDAwMDE6YXBwbGU=';
const pageLength = 30;

interface StoredTicket extends Ticket {
  id: number;
  /** The id of the contact who sent the ticket. */
  requester_id: number;
  conversation: Entry[];
}

const acmeId = 731;

/**
 * The helpdesk for support tickets. It has 31 contacts, one for each company. "ACME" is the last one, so the app has to
 * load the second page to find it.
 */
export function helpdesk({ helpdesk }: Routes) {
  const contacts: Contact[] = Array.from({ length: 30 }, (_, i) => ({ id: 700 + i, name: `customer${i + 1}` }));
  contacts.push({ id: acmeId, name: 'ACME' });
  const tickets = createTickets();
  const files: Content[] = [
    new Content('image/svg+xml', sampleImage),
    new Content('audio/wav', Buffer.from(createBeep(), 'latin1')),
  ];

  /** Refuses requests without the helpdesk's credential. */
  const authorized =
    <Body, Result>(handler: (request: RequestData<Body>) => Result) =>
    (request: RequestData<Body>) => {
      if (request.headers.authorization !== credential) throw new HttpError(401);
      return handler(request);
    };
  const findTicket = (id: string) => {
    const ticket = tickets.find(ticket => String(ticket.id) === id);
    if (!ticket) throw new HttpError(404);
    return ticket;
  };

  helpdesk.get(
    '/api/v2/contacts',
    authorized(({ query }) => takePage(contacts, query)),
  );

  helpdesk.post<'name' | 'email' | 'mobile'>(
    '/api/v2/contacts',
    authorized(({ body }) => {
      const contact = { id: 700 + contacts.length + 1, ...body };
      contacts.push(contact);
      return contact;
    }),
  );

  helpdesk.get(
    '/api/v2/tickets',
    authorized(({ query }) => {
      const ticketsOfContact = tickets.filter(({ requester_id }) => String(requester_id) === query.requester_id);
      return takePage(ticketsOfContact, query).map(withoutConversation);
    }),
  );

  helpdesk.post<{ subject: string; description: string; requester_id: number; status: number }>(
    '/api/v2/tickets',
    authorized(({ body }) => {
      const now = timeDaysAgo(0);
      const ticket = {
        ...body,
        id: Math.max(...tickets.map(({ id }) => id)) + 1,
        created_at: now,
        updated_at: now,
        conversation: [createReply('We have received your ticket.')],
      };
      tickets.push(ticket);
      return withoutConversation(ticket);
    }),
  );

  helpdesk.get(
    '/api/v2/tickets/:id/conversations',
    authorized(({ params, query, headers }) => {
      const { id, conversation } = findTicket(params.id);
      if (id !== ticketWithAttachments) return takePage(conversation, query);
      const [firstEntry, ...others] = conversation;
      return takePage([firstEntry, createReplyWithAttachments(headers.host), ...others], query);
    }),
  );

  helpdesk.post<{ body: string; 'attachments[]'?: File | File[] }>(
    '/api/v2/tickets/:id/reply',
    authorized(async ({ params, body, headers }) => {
      const { id, conversation } = findTicket(params.id);
      const attachments = await Promise.all(
        [body['attachments[]'] ?? []].flat().map(async file => {
          files.push(new Content(file.type, Buffer.from(await file.arrayBuffer())));
          return { name: file.name, content_type: file.type, url: fileUrl(headers.host, files.length - 1) };
        }),
      );
      conversation.push({ author: 'You', body: String(body.body), created_at: timeDaysAgo(0), attachments });
      return { ticket_id: id };
    }),
  );

  // Images and audio players can't send a credential.
  helpdesk.get('/files/:index', ({ params }) => {
    const file = files[Number(params.index)];
    if (!file) throw new HttpError(404);
    return file;
  });
}

const takePage = <T>(list: T[], { page = '1' }: Record<string, string>) =>
  list.slice((Number(page) - 1) * pageLength, Number(page) * pageLength);

const withoutConversation = ({ conversation: _, ...ticket }: StoredTicket) => ticket;

/** Returns a UTC time like "2026-03-18T09:05:00Z". */
const timeDaysAgo = (days: number) => `${daysFromNow(-days).toISOString().slice(0, 19)}Z`;

const fileUrl = (host: string, index: number) => `http://${host}/helpdesk/files/${index}`;

const createReply = (body: string): Entry => ({ author: 'Helpdesk', body, created_at: timeDaysAgo(1) });

const createReplyWithAttachments = (host: string): Entry => ({
  ...createReply('.'),
  attachments: [
    { name: 'cable.svg', content_type: 'image/svg+xml', url: fileUrl(host, 0) },
    { name: 'beep.wav', content_type: 'audio/wav', url: fileUrl(host, 1) },
  ],
});

const ticketWithAttachments = 9;

function createTickets(): StoredTicket[] {
  const createTicket = (id: number, subject: string, status: number, conversation: Entry[]): StoredTicket => ({
    id,
    subject,
    status,
    created_at: timeDaysAgo(20 - id),
    updated_at: timeDaysAgo(1),
    requester_id: acmeId,
    conversation,
  });
  // Longer than two pages.
  const longConversation = Array.from({ length: 65 }, (_, i) => createReply(`Reading ${i + 1} was compared.`));
  return [
    createTicket(12, 'Vehicle shows no position', 2, [createReply('We have received your ticket.')]),
    createTicket(5, 'Fuel sensor reads too low', 4, longConversation),
    createTicket(ticketWithAttachments, 'Where does the cable go?', 3, [
      createReply('<p onclick="alert()">Please look at the picture,<br>and listen.</p>'),
    ]),
    createTicket(14, 'Invoice for March', 5, []),
  ];
}

const sampleImage = `<svg xmlns="http://www.w3.org/2000/svg" width="480" height="320">
<rect width="480" height="320" fill="#e8ecf2"/>
<rect x="290" y="90" width="130" height="140" rx="10" fill="#3b4a5f"/>
<path d="M40 240C140 240 150 160 290 160" fill="none" stroke="#c62828" stroke-width="10"/>
</svg>`;

/** Returns half a second of a tone as a WAV file, with one byte for each sample. */
function createBeep() {
  const sampleRate = 8000;
  const fourBytes = (number: number) =>
    String.fromCharCode(number & 255, (number >> 8) & 255, (number >> 16) & 255, number >> 24);
  const samples = Array.from({ length: sampleRate / 2 }, (_, i) => 128 + Math.round(40 * Math.sin(i / 3)));
  const data = String.fromCharCode(...samples);
  const format = `${fourBytes(16)}\x01\0\x01\0${fourBytes(sampleRate)}${fourBytes(sampleRate)}\x01\0\x08\0`;
  return `RIFF${fourBytes(36 + data.length)}WAVEfmt ${format}data${fourBytes(data.length)}${data}`;
}
