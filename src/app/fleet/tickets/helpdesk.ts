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

/** A file of a message. The key of its URL varies, so the first value that is a link counts. */
interface Attachment {
  name?: string | null;
  content_type?: string | null;
  [others: string]: unknown;
}

/** A message of a ticket's conversation. Its body may contain HTML. */
export interface Entry {
  author?: string;
  body?: string | null;
  created_at?: string | null;
  attachments?: Attachment[] | null;
}

/** Placeholder in the list of a company that has no contact in the helpdesk yet. */
export const noTickets: Ticket = {
  id: '',
  subject: 'No Tickets Available',
  status: '',
  created_at: '',
  updated_at: '',
};

/** The helpdesk sends up to 30 entries per page. After a full page, there may be another one. */
const isFull = (page: unknown[]) => page.length === 30;

export const hasHelpdesk = () => !!environment.serverUrl.ticketUrl && !!environment.credential.helpdesk;

/** Loads and adds tickets and replies. In the helpdesk, each company is one contact, named after the company's id. */
@Injectable({ providedIn: 'root' })
export class Helpdesk {
  private readonly dialogs = inject(Dialogs);
  private readonly service = inject(TicketServiceService);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);
  /** The newest ticket of each contact whose tickets were listed. */
  private readonly newest = new Map<number, number>();

  /**
   * Sends a request and returns its response, or `undefined` after a failure. The service has already shown an error.
   */
  responseOrUndefined<T>(request: Observable<T>) {
    return this.progress.track(request.pipe(catchError(() => of(undefined))));
  }

  /** Finds the contact of the user's company and stores its id for new tickets. Shows a message if there is none. */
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

  /** Loads all tickets of a contact, the oldest first. */
  ticketsOf(contact: number) {
    return this.pages<Ticket>(`/api/v2/tickets?requester_id=${contact}`, isFull).pipe(
      reduce((all, tickets) => [...all, ...tickets]),
      map(tickets => tickets.map(ticket => ({ ...ticket, subject: ticket.subject || 'No subject' }))),
      map(tickets => tickets.toSorted((a, b) => Number(a.id) - Number(b.id))),
      tap(tickets => this.newest.set(contact, Number(tickets.at(-1)?.id ?? 0))),
    );
  }

  /** Finds a ticket with this subject that was added since the tickets were last loaded, or `null`. */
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
   * Loads a conversation and emits all messages so far after each page. If a later page fails, the earlier ones stay.
   * `looksOn` also requests a second page if the first one has a single message.
   */
  conversation(ticket: string, checksSecondPage = false): Observable<Entry[]> {
    const hasNextPage = (entries: Entry[], at: number) =>
      isFull(entries) || (checksSecondPage && at === 0 && entries.length === 1);
    return this.pages<Entry>(`/api/v2/tickets${pathSegments(ticket)}/conversations`, hasNextPage, page =>
      defer(() => {
        void this.dialogs.presentLoader();
        return page.pipe(
          catchError(() => EMPTY),
          finalize(() => void this.dialogs.dismissLoader()),
        );
      }),
    ).pipe(scan((all, entries) => [...all, ...entries]));
  }

  /** Sends either a text or files. Emits whether the helpdesk has added the reply to this ticket. */
  reply(ticket: string, content: string | readonly File[]) {
    const url = serverUrl('ticketUrl', `/api/v2/tickets${pathSegments(ticket)}/reply`);
    const sent =
      typeof content === 'string'
        ? this.service.ticketPost<Reply>(url, { body: content })
        : this.service.ticketPostImage<Reply>(url, buildFilesBody(content));
    return sent.pipe(map(({ ticket_id }) => String(ticket_id) === ticket));
  }

  /** Whether the conversation has this reply after its first `length` messages. */
  hasReply(ticket: string, content: string | readonly File[], length: number) {
    const isSameReply = ({ body, attachments }: Entry) =>
      typeof content === 'string'
        ? collapseWhitespace(htmlToText(body ?? '')) === collapseWhitespace(content)
        : attachments?.length === content.length && attachments.every(({ name }, at) => name === content[at].name);
    return this.conversation(ticket, true).pipe(
      last(),
      map(entries => entries.slice(length).some(isSameReply)),
    );
  }

  /** Loads page after page. Stops at a repeated page, because servers without paging always send the first one. */
  private pages<T>(
    path: string,
    hasNextPage: (entries: T[], at: number) => boolean,
    wrapLaterPage: (page: Observable<T[]>) => Observable<T[]> = page => page,
  ) {
    const next = `${path}${path.includes('?') ? '&' : '?'}page=`;
    return this.list<T>(path).pipe(
      expand((entries, at) => {
        if (!hasNextPage(entries, at)) return EMPTY;
        const isNew = (page: T[]) => JSON.stringify(page) !== JSON.stringify(entries);
        return wrapLaterPage(this.list<T>(`${next}${at + 2}`)).pipe(filter(isNew));
      }),
    );
  }

  private list<T>(path: string): Observable<T[]> {
    return this.service.ticketGet<T[]>(serverUrl('ticketUrl', path)).pipe(
      map(answer => {
        // Don't treat this as an empty list: the company would seem to have no contact, and get a second one.
        if (!Array.isArray(answer) || answer.some(entry => !entry)) throw new Error('The helpdesk sent no list');
        return answer as T[];
      }),
    );
  }
}

/** Makes texts comparable, because servers may change line breaks and spaces. */
const collapseWhitespace = (text: string) => text.replace(/\s+/g, ' ').trim();

interface Reply {
  ticket_id: number | string;
}

function buildFilesBody(files: readonly File[]) {
  const body = new FormData();
  files.forEach(file => body.append('attachments[]', file));
  body.append('body', '.');
  return body;
}
