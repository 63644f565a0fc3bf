import type { Contact, TicketMessage as Message, Ticket } from '@app/fleet/tickets/helpdesk';
import { daysFromNow } from '../dates.ts';
import { Content, HttpError, type RequestData, type Routes } from '../routes.ts';

/** The helpdesk's credential. Must match `credential.helpdesk` in `public/settings.json`. */
const credential = 'Basic RGVtb0hlbHBkZXNrS2V5MDAwMDE6YXBwbGU=';
const pageLength = 30;

interface StoredTicket extends Ticket {
  id: number;
  /** The id of the contact who sent the ticket. */
  requester_id: number;
  conversation: Message[];
}

const acmeContactId = 731;

/** Simulates the helpdesk for support tickets, where each company is a single contact. */
export function addHelpdeskRoutes(routes: Routes) {
  const tickets = createTickets();
  addContactRoutes(routes);
  addTicketRoutes(routes, tickets);
  addConversationRoutes(routes, tickets);
}

/** Wraps a handler so that requests without the helpdesk's credential get a 401. */
const requireCredential =
  <Body, Result>(handler: (request: RequestData<Body>) => Result) =>
  (request: RequestData<Body>) => {
    if (request.headers.authorization !== credential) throw new HttpError(401);
    return handler(request);
  };

/** The helpdesk starts with 31 contacts. "ACME" comes last, so the app has to load a second page to find it. */
function addContactRoutes({ helpdesk }: Routes) {
  const contacts: Contact[] = Array.from({ length: 30 }, (_, i) => ({
    id: 700 + i,
    name: `customer${i + 1}`,
  }));
  contacts.push({ id: acmeContactId, name: 'ACME' });

  helpdesk.get(
    '/api/v2/contacts',
    requireCredential(({ query }) => getPage(contacts, query)),
  );

  helpdesk.post<'name' | 'email' | 'mobile'>(
    '/api/v2/contacts',
    requireCredential(({ body }) => {
      const highestId = Math.max(...contacts.map(({ id }) => id));
      const contact = { id: highestId + 1, ...body };
      contacts.push(contact);
      return contact;
    }),
  );
}

function addTicketRoutes({ helpdesk }: Routes, tickets: StoredTicket[]) {
  const removeConversation = ({ conversation: _, ...ticket }: StoredTicket) => ticket;

  helpdesk.get(
    '/api/v2/tickets',
    requireCredential(({ query }) => {
      const ticketsOfContact = tickets.filter(({ requester_id }) => String(requester_id) === query.requester_id);
      return getPage(ticketsOfContact, query).map(removeConversation);
    }),
  );

  helpdesk.post<{ subject: string; description: string; requester_id: number; status: number }>(
    '/api/v2/tickets',
    requireCredential(({ body }) => {
      const now = formatTimeDaysAgo(0);
      const ticket = {
        ...body,
        id: Math.max(...tickets.map(({ id }) => id)) + 1,
        created_at: now,
        updated_at: now,
        conversation: [createReply('We have received your ticket.')],
      };
      tickets.push(ticket);
      return removeConversation(ticket);
    }),
  );
}

function addConversationRoutes({ helpdesk }: Routes, tickets: StoredTicket[]) {
  /** Attachments of all messages. Each attachment's URL contains its index in this list. */
  const files: Content[] = [
    new Content('image/svg+xml', sampleImage),
    new Content('audio/wav', Buffer.from(createBeep(), 'latin1')),
  ];
  const findTicket = (id: string) => {
    const ticket = tickets.find(ticket => String(ticket.id) === id);
    if (!ticket) throw new HttpError(404);
    return ticket;
  };

  const storeAttachment = async (file: File, host: string) => {
    files.push(new Content(file.type, Buffer.from(await file.arrayBuffer())));
    return { name: file.name, content_type: file.type, url: buildFileUrl(host, files.length - 1) };
  };

  helpdesk.get(
    '/api/v2/tickets/:id/conversations',
    requireCredential(({ params, query, headers }) => {
      const { id, conversation } = findTicket(params.id);
      if (id !== idOfTicketWithAttachments) return getPage(conversation, query);
      // Attachment URLs include the request's `Host` header, so we can't create this message any earlier.
      const [firstMessage, ...laterMessages] = conversation;
      return getPage([firstMessage, createReplyWithAttachments(headers.host), ...laterMessages], query);
    }),
  );

  helpdesk.post<{ body: string; 'attachments[]'?: File | File[] }>(
    '/api/v2/tickets/:id/reply',
    requireCredential(async ({ params, body, headers }) => {
      const { id, conversation } = findTicket(params.id);
      const sentFiles = body['attachments[]'] ?? [];
      // `parseBody` only creates an array if there are several files.
      const fileList = Array.isArray(sentFiles) ? sentFiles : [sentFiles];
      const attachments = await Promise.all(fileList.map(file => storeAttachment(file, headers.host)));
      conversation.push({ author: 'You', body: String(body.body), created_at: formatTimeDaysAgo(0), attachments });
      return { ticket_id: id };
    }),
  );

  // No `requireCredential` here, since images and audio players can't send credentials.
  helpdesk.get('/files/:index', ({ params }) => {
    const file = files[Number(params.index)];
    if (!file) throw new HttpError(404);
    return file;
  });
}

const getPage = <T>(list: T[], { page = '1' }: Record<string, string>) =>
  list.slice((Number(page) - 1) * pageLength, Number(page) * pageLength);

/** Returns a UTC time like "2026-03-18T09:05:00Z". */
const formatTimeDaysAgo = (days: number) => `${daysFromNow(-days).toISOString().slice(0, 19)}Z`;

const buildFileUrl = (host: string, index: number) => `http://${host}/helpdesk/files/${index}`;

const createReply = (body: string): Message => ({ author: 'Helpdesk', body, created_at: formatTimeDaysAgo(1) });

const createReplyWithAttachments = (host: string): Message => ({
  // For messages that only have attachments, the app sends "." as the text and hides it in the conversation.
  ...createReply('.'),
  attachments: [
    { name: 'cable.svg', content_type: 'image/svg+xml', url: buildFileUrl(host, 0) },
    { name: 'beep.wav', content_type: 'audio/wav', url: buildFileUrl(host, 1) },
  ],
});

const idOfTicketWithAttachments = 9;

const statusCodes = { open: 2, pending: 3, resolved: 4, closed: 5 };

function createTickets(): StoredTicket[] {
  const createTicket = (
    id: number,
    subject: string,
    status: keyof typeof statusCodes,
    conversation: Message[],
  ): StoredTicket => ({
    id,
    subject,
    status: statusCodes[status],
    created_at: formatTimeDaysAgo(20 - id),
    updated_at: formatTimeDaysAgo(1),
    requester_id: acmeContactId,
    conversation,
  });
  // Long enough to span three pages, so the app has to load them one after another.
  const longConversation = Array.from({ length: 65 }, (_, i) => createReply(`Reading ${i + 1} was compared.`));
  return [
    createTicket(12, 'Vehicle shows no position', 'open', [createReply('We have received your ticket.')]),
    createTicket(5, 'Fuel sensor reads too low', 'resolved', longConversation),
    createTicket(idOfTicketWithAttachments, 'Where does the cable go?', 'pending', [
      createReply('<p onclick="alert()">Please look at the picture,<br>and listen.</p>'),
    ]),
    createTicket(14, 'Invoice for March', 'closed', []),
  ];
}

const sampleImage = `<svg xmlns="http://www.w3.org/2000/svg" width="480" height="320">
<rect width="480" height="320" fill="#e8ecf2"/>
<rect x="290" y="90" width="130" height="140" rx="10" fill="#3b4a5f"/>
<path d="M40 240C140 240 150 160 290 160" fill="none" stroke="#c62828" stroke-width="10"/>
</svg>`;

/** Creates a half-second beep as a WAV file. Returns a binary string with one character per byte. */
function createBeep() {
  const sampleRate = 8000;
  /** Encodes a 32-bit integer in little-endian byte order. */
  const toFourBytes = (number: number) =>
    String.fromCharCode(number & 255, (number >> 8) & 255, (number >> 16) & 255, number >> 24);
  const samples = Array.from({ length: sampleRate / 2 }, (_, i) => 128 + Math.round(40 * Math.sin(i / 3)));
  const data = String.fromCharCode(...samples);
  // Uncompressed mono audio with 8000 samples per second and 8 bits per sample.
  const format = `${toFourBytes(16)}\x01\0\x01\0${toFourBytes(sampleRate)}${toFourBytes(sampleRate)}\x01\0\x08\0`;
  return `RIFF${toFourBytes(36 + data.length)}WAVEfmt ${format}data${toFourBytes(data.length)}${data}`;
}
