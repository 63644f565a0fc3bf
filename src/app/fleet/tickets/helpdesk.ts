import { inject, Injectable } from '@angular/core';
import { catchError, defer, EMPTY, expand, filter, finalize, last, map, Observable, of, reduce, scan, tap } from 'rxjs';
import { environment } from '@env/environment';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { serverUrl, pathSegments } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { TicketServiceService } from './ticket.service';

export interface Contact {
  id: number;
  name: string;
}

export interface Ticket {
  id: number | '';
  subject: string;
  status?: number | '';
  created_at: string;
  updated_at: string;
}

/** The link to the file is the first one in it, whatever its key. */
interface Attachment {
  name?: string | null;
  content_type?: string | null;
  [others: string]: unknown;
}

/** A message of a ticket's conversation. Its text may be HTML. */
export interface Entry {
  author?: string;
  body?: string | null;
  created_at?: string | null;
  attachments?: Attachment[] | null;
}

/** Stands in the list of a company that the helpdesk does not know yet. */
export const noTickets: Ticket = {
  id: '',
  subject: 'No Tickets Available',
  status: '',
  created_at: '',
  updated_at: '',
};

/** A page of this length may be followed by another one. */
const isFull = (page: unknown[]) => page.length === 30;

export const hasHelpdesk = () => !!environment.serverUrl.ticketUrl && !!environment.credential.helpdesk;

/** What the helpdesk knows of a company: it is one contact there, named by the company's id. */
@Injectable({ providedIn: 'root' })
export class Helpdesk {
  private readonly dialogs = inject(Dialogs);
  private readonly service = inject(TicketServiceService);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);
  /** The newest ticket of each contact whose tickets were listed. */
  private readonly newest = new Map<number, number>();

  /** Nothing when the helpdesk did not do it; the user has heard of a failure by then. */
  answerOf<T>(answer: Observable<T>) {
    return this.progress.track(answer.pipe(catchError(() => of(undefined))));
  }

  /** The logged-in company. It is remembered for its next tickets, and told when the helpdesk does not know it. */
  ownContact(): Observable<number | undefined> {
    const company = this.session.user().companyId.toLowerCase();
    const isOurs = ({ name }: Contact) => name?.toLowerCase() === company;
    return this.pages<Contact>('/api/v2/contacts', contacts => isFull(contacts) && !contacts.some(isOurs)).pipe(
      last(),
      map(contacts => contacts.findLast(isOurs)?.id),
      tap(contact => {
        if (contact) this.session.write('requesterId', contact);
        else void this.dialogs.presentToast('No Tickets.....!');
      }),
    );
  }

  addContact(contact: { name: string; email: string; mobile: string }) {
    return this.service.ticketPost<Contact>(serverUrl('ticketUrl', '/api/v2/contacts'), contact);
  }

  /** The oldest first. */
  ticketsOf(contact: number) {
    return this.pages<Ticket>(`/api/v2/tickets?requester_id=${contact}`, isFull).pipe(
      reduce((all, tickets) => [...all, ...tickets]),
      map(tickets => tickets.map(ticket => ({ ...ticket, subject: ticket.subject || 'No subject' }))),
      map(tickets => tickets.toSorted((a, b) => Number(a.id) - Number(b.id))),
      tap(tickets => this.newest.set(contact, Number(tickets.at(-1)?.id ?? 0))),
    );
  }

  /** A ticket that was filed since the contact's tickets were last listed; `null` when there is none. */
  newTicket(contact: number, subject: string) {
    const newest = this.newest.get(contact) ?? Infinity;
    return this.ticketsOf(contact).pipe(
      map(tickets => tickets.find(ticket => Number(ticket.id) > newest && ticket.subject === subject) ?? null),
    );
  }

  addTicket(contact: number, ticket: { subject: string; description: string }) {
    const { subject, description } = ticket;
    const record = { description, subject, requester_id: contact, priority: 1, status: 2, source: 3 };
    return this.service.ticketPost<Ticket>(serverUrl('ticketUrl', '/api/v2/tickets'), record);
  }

  /**
   * Grows page by page, and keeps what has come when a later page fails. `looksOn` asks for another page after a
   * single entry too.
   */
  conversation(ticket: string, looksOn = false): Observable<Entry[]> {
    const isFollowed = (entries: Entry[], at: number) =>
      isFull(entries) || (looksOn && at === 0 && entries.length === 1);
    return this.pages<Entry>(`/api/v2/tickets${pathSegments(ticket)}/conversations`, isFollowed, page =>
      defer(() => {
        void this.dialogs.presentLoader();
        return page.pipe(
          catchError(() => EMPTY),
          finalize(() => void this.dialogs.dismissLoader()),
        );
      }),
    ).pipe(scan((all, entries) => [...all, ...entries]));
  }

  /** Files go without the text. Tells whether the reply was added to this ticket. */
  reply(ticket: string, content: string | readonly File[]) {
    const url = serverUrl('ticketUrl', `/api/v2/tickets${pathSegments(ticket)}/reply`);
    const sent =
      typeof content === 'string'
        ? this.service.ticketPost<Reply>(url, { body: content })
        : this.service.ticketPostImage<Reply>(url, filesBody(content));
    return sent.pipe(map(({ ticket_id }) => String(ticket_id) === ticket));
  }

  /** Whether such a reply came after the first entries of a conversation. */
  hasReply(ticket: string, content: string | readonly File[], length: number) {
    const isIt = ({ body, attachments }: Entry) =>
      typeof content === 'string'
        ? inOneLine(htmlToText(body ?? '')) === inOneLine(content)
        : attachments?.length === content.length && attachments.every(({ name }, at) => name === content[at].name);
    return this.conversation(ticket, true).pipe(
      last(),
      map(entries => entries.slice(length).some(isIt)),
    );
  }

  /** Page after page. A server that knows no pages sends the first one for ever, which ends it too. */
  private pages<T>(
    path: string,
    isFollowed: (entries: T[], at: number) => boolean,
    later: (page: Observable<T[]>) => Observable<T[]> = page => page,
  ) {
    const next = `${path}${path.includes('?') ? '&' : '?'}page=`;
    return this.list<T>(path).pipe(
      expand((entries, at) => {
        if (!isFollowed(entries, at)) return EMPTY;
        const isNew = (page: T[]) => JSON.stringify(page) !== JSON.stringify(entries);
        return later(this.list<T>(`${next}${at + 2}`)).pipe(filter(isNew));
      }),
    );
  }

  private list<T>(path: string): Observable<T[]> {
    return this.service.ticketGet<T[]>(serverUrl('ticketUrl', path)).pipe(
      map(answer => {
        // Taken for an empty list, it would make the company a stranger, with a second contact for its next ticket.
        if (!Array.isArray(answer) || answer.some(entry => !entry)) throw new Error('The helpdesk sent no list');
        return answer as T[];
      }),
    );
  }
}

/** Servers keep the words, and break the lines as they like. */
const inOneLine = (text: string) => text.replace(/\s+/g, ' ').trim();

interface Reply {
  ticket_id: number | string;
}

function filesBody(files: readonly File[]) {
  const body = new FormData();
  files.forEach(file => body.append('attachments[]', file));
  body.append('body', '.');
  return body;
}
