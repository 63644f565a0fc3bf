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

/** A file of a message. Its URL is under a key that varies. */
export interface Attachment {
  name?: string | null;
  content_type?: string | null;
  [others: string]: unknown;
}

/** A message of a ticket's conversation. Its body may contain HTML. */
export interface TicketMessage {
  author?: string;
  body?: string | null;
  created_at?: string | null;
  attachments?: Attachment[] | null;
}

/** Shown in the list of a company that has no contact in the helpdesk yet. */
export const noTicketsPlaceholder: Ticket = {
  id: '',
  subject: 'No Tickets Available',
  status: '',
  created_at: '',
  updated_at: '',
};

/** A reply consists either of a text or of files. */
export type ReplyContent = string | readonly File[];

/** Sent as the text of messages that contain only files. The conversation doesn't show this text. */
export const filesOnlyText = '.';

const statusOpen = 2;

const maxPageLength = 30;
/** Whether there may be another page after this one. */
const isFullPage = (page: unknown[]) => page.length === maxPageLength;

export const hasHelpdesk = () => !!environment.serverUrl.ticketUrl && !!environment.credential.helpdesk;

/** Loads and adds tickets and replies. In the helpdesk, each company is one contact, named after the company's id. */
@Injectable({ providedIn: 'root' })
export class Helpdesk {
  private readonly dialogs = inject(Dialogs);
  private readonly service = inject(TicketServiceService);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);
  /** The highest ticket id of each contact when its tickets were last loaded. */
  private readonly newestTicketIds = new Map<number, number>();

  /**
   * Sends a request and returns its response, or `undefined` after a failure. The service has already shown an error.
   */
  tryRequest<T>(request: Observable<T>) {
    return this.progress.track(request.pipe(catchError(() => of(undefined))));
  }

  /**
   * Loads the id of the contact that belongs to the user's company, and stores it for new tickets. Shows a message and
   * emits `undefined` if there is none.
   */
  loadAndStoreContactId(): Observable<number | undefined> {
    const companyId = this.session.user().companyId.toLowerCase();
    const isOwnContact = ({ name }: Contact) => name?.toLowerCase() === companyId;
    const needsNextPage = (contacts: Contact[]) => isFullPage(contacts) && !contacts.some(isOwnContact);
    return this.loadPages<Contact>('/api/v2/contacts', needsNextPage).pipe(
      // No more pages load after the one with the company's contact.
      last(),
      map(lastPage => lastPage.findLast(isOwnContact)?.id),
      tap(contactId => {
        if (contactId) this.session.write('requesterId', contactId);
        else void this.dialogs.presentToast('No Tickets.....!');
      }),
    );
  }

  addContact(contact: { name: string; email: string; mobile: string }) {
    return this.service.ticketPost<Contact>(serverUrl('ticketUrl', '/api/v2/contacts'), contact);
  }

  /** Loads all tickets of a contact, the oldest first. */
  loadTickets(contactId: number) {
    return this.loadPages<Ticket>(`/api/v2/tickets?requester_id=${contactId}`, isFullPage).pipe(
      reduce((tickets, page) => [...tickets, ...page]),
      map(tickets => tickets.map(ticket => ({ ...ticket, subject: ticket.subject || 'No subject' }))),
      map(tickets => tickets.toSorted((a, b) => Number(a.id) - Number(b.id))),
      tap(tickets => this.newestTicketIds.set(contactId, Number(tickets.at(-1)?.id ?? 0))),
    );
  }

  /** Loads the tickets with this subject that were added since the contact's tickets were last loaded. */
  loadNewTickets(contactId: number, subject: string) {
    // If the tickets were never loaded, none counts as new.
    const newestKnownId = this.newestTicketIds.get(contactId) ?? Infinity;
    return this.loadTickets(contactId).pipe(
      map(tickets => tickets.filter(ticket => Number(ticket.id) > newestKnownId && ticket.subject === subject)),
    );
  }

  addTicket(contactId: number, { subject, description }: { subject: string; description: string }) {
    const ticket = { description, subject, requester_id: contactId, priority: 1, status: statusOpen, source: 3 };
    return this.service.ticketPost<Ticket>(serverUrl('ticketUrl', '/api/v2/tickets'), ticket);
  }

  /**
   * Loads a conversation and emits all messages so far after each page. If a later page fails, the earlier ones stay.
   * `checksSecondPage` also requests a second page if the first one has a single message.
   */
  loadConversation(ticketId: string, { checksSecondPage = false } = {}): Observable<TicketMessage[]> {
    const path = `/api/v2/tickets${toPathSegments(ticketId)}/conversations`;
    const needsNextPage = (page: TicketMessage[], pageNumber: number) => {
      const isOnlyMessage = pageNumber === 1 && page.length === 1;
      return isFullPage(page) || (checksSecondPage && isOnlyMessage);
    };
    return this.loadPages<TicketMessage>(path, needsNextPage, { areLaterPagesOptional: true }).pipe(
      scan((messages, page) => [...messages, ...page]),
    );
  }

  /** Emits whether the helpdesk has added the reply to this ticket. */
  addReply(ticketId: string, content: ReplyContent) {
    const url = serverUrl('ticketUrl', `/api/v2/tickets${toPathSegments(ticketId)}/reply`);
    const response =
      typeof content === 'string'
        ? this.service.ticketPost<AddedReply>(url, { body: content })
        : this.service.ticketPostImage<AddedReply>(url, buildFilesBody(content));
    return response.pipe(map(({ ticket_id }) => String(ticket_id) === ticketId));
  }

  /** Loads the conversation and emits whether it contains this reply after the first `earlierMessageCount` messages. */
  hasReply(ticketId: string, content: ReplyContent, earlierMessageCount: number) {
    return this.loadConversation(ticketId, { checksSecondPage: true }).pipe(
      last(),
      map(messages => messages.slice(earlierMessageCount).some(message => hasSameContent(message, content))),
    );
  }

  /** Loads page after page and emits each. If later pages are optional, a failure to load one ends the list. */
  private loadPages<T>(
    path: string,
    needsNextPage: (page: T[], pageNumber: number) => boolean,
    { areLaterPagesOptional = false } = {},
  ) {
    const pageParameter = path.includes('?') ? '&page=' : '?page=';
    return this.loadList<T>(path).pipe(
      expand((page, pageIndex) => {
        const pageNumber = pageIndex + 1;
        if (!needsNextPage(page, pageNumber)) return EMPTY;

        const nextPageNumber = pageNumber + 1;
        const request = this.loadList<T>(`${path}${pageParameter}${nextPageNumber}`);
        const nextPageRequest = areLaterPagesOptional ? this.loadOptionalPage(request) : request;
        // Servers without paging ignore the page number and send the same page again, which ends the list.
        const isSamePage = (nextPage: T[]) => JSON.stringify(nextPage) === JSON.stringify(page);
        return nextPageRequest.pipe(filter(nextPage => !isSamePage(nextPage)));
      }),
    );
  }

  /** Shows the loader while a page loads. Emits nothing if that fails. */
  private loadOptionalPage<T>(page: Observable<T[]>): Observable<T[]> {
    return defer(() => {
      void this.dialogs.presentLoader();
      return page.pipe(
        catchError(() => EMPTY),
        finalize(() => void this.dialogs.dismissLoader()),
      );
    });
  }

  private loadList<T>(path: string): Observable<T[]> {
    return this.service.ticketGet<T[]>(serverUrl('ticketUrl', path)).pipe(
      map(response => {
        const isList = Array.isArray(response) && response.every(record => record);
        // Don't treat an invalid response as an empty list: the company would seem to have no contact, and get a second
        // one.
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

/** Whether a message has the text of a reply, or files with the same names. */
function hasSameContent({ body, attachments }: TicketMessage, content: ReplyContent) {
  if (typeof content === 'string') {
    return collapseWhitespace(htmlToText(body ?? '')) === collapseWhitespace(content);
  }
  const hasAllFiles = attachments?.length === content.length;
  return hasAllFiles && attachments.every(({ name }, i) => name === content[i].name);
}

/** Makes texts comparable, because servers may change line breaks and spaces. */
const collapseWhitespace = (text: string) => text.replace(/\s+/g, ' ').trim();
