import { inject, Injectable } from '@angular/core';
import { catchError, defer, EMPTY, expand, filter, finalize, last, map, Observable, of, reduce, scan, tap } from 'rxjs';
import { environment } from '@env/environment';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { serverUrl, toPathSegments } from '@app/services/server/request';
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

/** A file attached to a message. Its URL isn't always under the same key. */
export interface Attachment {
  name?: string | null;
  content_type?: string | null;
  [others: string]: unknown;
}

/** A message in a ticket's conversation. The body may contain HTML. */
export interface TicketMessage {
  author?: string;
  body?: string | null;
  created_at?: string | null;
  attachments?: Attachment[] | null;
}

/** Shown in place of a ticket if the company has no contact in the helpdesk yet. */
export const noTicketsPlaceholder: Ticket = {
  id: '',
  subject: 'No Tickets Available',
  status: '',
  created_at: '',
  updated_at: '',
};

/** A reply contains either text or files, not both. */
export type ReplyContent = string | readonly File[];

/** Placeholder that we send as the text of replies with files. The conversation doesn't show it. */
export const filesOnlyText = '.';

const statusOpen = 2;

const maxPageLength = 30;
/** Whether there may be another page after this one. */
const isFullPage = (page: unknown[]) => page.length === maxPageLength;

export const hasHelpdesk = () => !!environment.serverUrl.ticketUrl && !!environment.credential.helpdesk;

/**
 * Loads and creates tickets and replies. In the helpdesk, each company is a single contact, named after the company ID.
 */
@Injectable({ providedIn: 'root' })
export class Helpdesk {
  private readonly dialogs = inject(Dialogs);
  private readonly service = inject(TicketServiceService);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);
  /** Each contact's highest ticket ID as of the last time we loaded its tickets. */
  private readonly newestTicketIds = new Map<number, number>();

  /**
   * Sends a request and returns its response, or `undefined` if it fails. If the helpdesk didn't answer or returned an
   * error, the ticket service has already shown a message.
   */
  tryRequest<T>(request: Observable<T>) {
    return this.progress.track(request.pipe(catchError(() => of(undefined))));
  }

  /**
   * Looks up the helpdesk contact for the user's company and stores its ID for new tickets. If there is none, shows a
   * message and emits `undefined`.
   */
  loadAndStoreContactId(): Observable<number | undefined> {
    return this.findContact().pipe(
      map(contact => contact?.id),
      tap(contactId => {
        if (contactId) this.session.write('requesterId', contactId);
        else void this.dialogs.presentToast('No Tickets.....!');
      }),
    );
  }

  /** Looks up the helpdesk contact for the user's company. Emits `null` if there is none. */
  findContact(): Observable<Contact | null> {
    const companyId = this.session.user().companyId.toLowerCase();
    const isOwnContact = ({ name }: Contact) => name?.toLowerCase() === companyId;
    const needsNextPage = (contacts: Contact[]) => isFullPage(contacts) && !contacts.some(isOwnContact);
    return this.loadPages<Contact>('/api/v2/contacts', needsNextPage).pipe(
      // We stop loading pages once we've found the company's contact, so it can only be on the last one.
      last(),
      map(lastPage => lastPage.findLast(isOwnContact) ?? null),
    );
  }

  addContact(contact: { name: string; email: string; mobile: string }) {
    return this.service.ticketPost<Contact>(serverUrl('ticketUrl', '/api/v2/contacts'), contact).pipe(
      // A new contact has no tickets yet, so any that a retry finds are new.
      tap(({ id }) => id && this.newestTicketIds.set(id, 0)),
    );
  }

  /** Loads all of a contact's tickets, oldest first. */
  loadTickets(contactId: number) {
    return this.loadPages<Ticket>(`/api/v2/tickets?requester_id=${contactId}`, isFullPage).pipe(
      reduce((tickets, page) => [...tickets, ...page]),
      map(tickets => tickets.map(ticket => ({ ...ticket, subject: ticket.subject || 'No subject' }))),
      map(tickets => tickets.toSorted((a, b) => Number(a.id) - Number(b.id))),
      tap(tickets => this.newestTicketIds.set(contactId, Number(tickets.at(-1)?.id ?? 0))),
    );
  }

  /** Whether `loadNewTickets` can tell which of the contact's tickets are new. */
  hasLoadedTickets(contactId: number) {
    return this.newestTicketIds.has(contactId);
  }

  /**
   * Loads the tickets with this subject that were created since we last loaded the contact's tickets. If we've never
   * loaded them, we can't tell which ones are new, so this returns all tickets with the subject.
   */
  loadNewTickets(contactId: number, subject: string) {
    const newestKnownId = this.newestTicketIds.get(contactId) ?? 0;
    return this.loadTickets(contactId).pipe(
      map(tickets => tickets.filter(ticket => Number(ticket.id) > newestKnownId && ticket.subject === subject)),
    );
  }

  addTicket(contactId: number, { subject, description }: { subject: string; description: string }) {
    const ticket = { description, subject, requester_id: contactId, priority: 1, status: statusOpen, source: 3 };
    return this.service.ticketPost<Ticket>(serverUrl('ticketUrl', '/api/v2/tickets'), ticket);
  }

  /**
   * Loads a conversation page by page, and emits all messages so far after each page. Fails if any of the pages does.
   * With `checksSecondPage`, we also request a second page if the first one contains a single message, but ignore any
   * error from that request.
   */
  loadConversation(ticketId: string, { checksSecondPage = false } = {}): Observable<TicketMessage[]> {
    const path = `/api/v2/tickets${toPathSegments(ticketId)}/conversations`;
    const needsNextPage = (page: TicketMessage[], pageNumber: number) => {
      const isOnlyMessage = pageNumber === 1 && page.length === 1;
      return isFullPage(page) || (checksSecondPage && isOnlyMessage);
    };
    return this.loadPages<TicketMessage>(path, needsNextPage, { showsLoader: true }).pipe(
      scan((messages, page) => [...messages, ...page]),
    );
  }

  /** Sends a reply and emits whether the helpdesk confirmed that it was added to this ticket. */
  addReply(ticketId: string, content: ReplyContent) {
    const url = serverUrl('ticketUrl', `/api/v2/tickets${toPathSegments(ticketId)}/reply`);
    const response =
      typeof content === 'string'
        ? this.service.ticketPost<AddedReply>(url, { body: content })
        : this.service.ticketPostImage<AddedReply>(url, buildFilesBody(content));
    return response.pipe(map(({ ticket_id }) => String(ticket_id) === ticketId));
  }

  /**
   * Loads the conversation again to check whether it contains the reply. Skips the first `earlierMessageCount`
   * messages, which were there before the reply was sent.
   */
  hasReply(ticketId: string, content: ReplyContent, earlierMessageCount: number) {
    return this.loadConversation(ticketId, { checksSecondPage: true }).pipe(
      last(),
      map(messages => messages.slice(earlierMessageCount).some(message => hasSameContent(message, content))),
    );
  }

  /** Loads a list page by page and emits each page. With `showsLoader`, covers the screen while later pages load. */
  private loadPages<T>(
    path: string,
    needsNextPage: (page: T[], pageNumber: number) => boolean,
    { showsLoader = false } = {},
  ) {
    const pageParameter = path.includes('?') ? '&page=' : '?page=';
    return this.loadList<T>(path).pipe(
      expand((page, pageIndex) => {
        const pageNumber = pageIndex + 1;
        if (!needsNextPage(page, pageNumber)) return EMPTY;

        const nextPageNumber = pageNumber + 1;
        const nextPage = this.loadList<T>(`${path}${pageParameter}${nextPageNumber}`);
        // After an incomplete page, there's probably no next one, so the server may respond with an error.
        const request = isFullPage(page) ? nextPage : nextPage.pipe(catchError(() => EMPTY));
        const nextPageRequest = showsLoader ? this.withLoader(request) : request;
        // Servers without paging ignore the page number and send the same page again. Treat that as the end of the
        // list.
        const isSamePage = (nextPage: T[]) => JSON.stringify(nextPage) === JSON.stringify(page);
        return nextPageRequest.pipe(filter(nextPage => !isSamePage(nextPage)));
      }),
    );
  }

  private withLoader<T>(request: Observable<T>): Observable<T> {
    return defer(() => {
      void this.dialogs.presentLoader();
      return request.pipe(finalize(() => void this.dialogs.dismissLoader()));
    });
  }

  private loadList<T>(path: string): Observable<T[]> {
    return this.service.ticketGet<T[]>(serverUrl('ticketUrl', path)).pipe(
      map(response => {
        const isList = Array.isArray(response) && response.every(record => record);
        // Don't treat an invalid response as an empty list. When the user retries, we look for the earlier ticket or
        // reply in the list. If the list seemed empty, we'd create a duplicate.
        if (!isList) throw new Error('The helpdesk sent no list');
        return response as T[];
      }),
    );
  }
}

/** The response to a new reply. */
interface AddedReply {
  ticket_id: number | string;
}

function buildFilesBody(files: readonly File[]) {
  const body = new FormData();
  files.forEach(file => body.append('attachments[]', file));
  body.append('body', filesOnlyText);
  return body;
}

/** Whether a message matches a reply. Compares the text, or the file names if the reply consists of files. */
function hasSameContent({ body, attachments }: TicketMessage, content: ReplyContent) {
  if (typeof content === 'string') {
    return collapseWhitespace(htmlToText(body ?? '')) === collapseWhitespace(content);
  }
  const hasAllFiles = attachments?.length === content.length;
  return hasAllFiles && attachments.every(({ name }, i) => name === content[i].name);
}

/** Servers may change line breaks and spaces, so normalise them before comparing texts. */
const collapseWhitespace = (text: string) => text.replace(/\s+/g, ' ').trim();
