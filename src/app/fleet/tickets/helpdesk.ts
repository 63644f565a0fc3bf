import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, expand, finalize, map, Observable, of, scan, switchMap } from 'rxjs';
import { environment } from '@env/environment';
import { Dialogs } from '@app/services/dialogs';
import { onServer, segments } from '@app/services/server/request';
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

/** A message of a ticket's conversation. Its text may be HTML. */
export interface Entry {
  author?: string;
  body?: string;
  created_at?: string;
  attachments?: { name: string; content_type: string; url: string }[];
}

/** A page of this length may be followed by another one. */
const fullPage = 30;

export const hasHelpdesk = () => !!environment.serverUrl.ticketUrl && !!environment.credential.helpdesk;

/** What the helpdesk knows of a company: it is one contact there, named by the company's id. */
@Injectable({ providedIn: 'root' })
export class Helpdesk {
  private readonly dialogs = inject(Dialogs);
  private readonly service = inject(TicketServiceService);

  contactOf(company: string, page = 1): Observable<number | undefined> {
    return this.page<Contact>('/api/v2/contacts', page).pipe(
      switchMap(contacts => {
        const found = contacts.findLast(({ name }) => name?.toLowerCase() === company.toLowerCase());
        return found || contacts.length !== fullPage ? of(found?.id) : this.contactOf(company, page + 1);
      }),
    );
  }

  addContact(contact: { name: string; email: string; mobile: string }) {
    return this.service.ticketPost<Contact>(onServer('ticketUrl', '/api/v2/contacts'), contact);
  }

  /** The oldest first. */
  ticketsOf(contact: number) {
    return this.list<Ticket>(`/api/v2/tickets?requester_id=${contact}`).pipe(
      map(tickets => tickets.toSorted((a, b) => Number(a.id) - Number(b.id))),
    );
  }

  addTicket(contact: number, ticket: { subject: string; description: string }) {
    const { subject, description } = ticket;
    const record = { description, subject, requester_id: contact, priority: 1, status: 2, source: 3 };
    return this.service.ticketPost<Ticket>(onServer('ticketUrl', '/api/v2/tickets'), record);
  }

  /**
   * Grows page by page, and keeps what has come when a later page fails. `looksOn` asks for another page after a
   * single entry too.
   */
  conversation(ticket: string, looksOn = false): Observable<Entry[]> {
    const path = `/api/v2/tickets${segments(ticket)}/conversations`;
    return this.page<Entry>(path, 1).pipe(
      expand((entries, at) =>
        entries.length === fullPage || (looksOn && at === 0 && entries.length === 1)
          ? this.furtherPage(path, at + 2)
          : EMPTY,
      ),
      scan((all, entries) => [...all, ...entries]),
    );
  }

  /** Files go without the text. Tells whether the reply was added to this ticket. */
  reply(ticket: string, content: string | readonly File[]) {
    const url = onServer('ticketUrl', `/api/v2/tickets${segments(ticket)}/reply`);
    const sent =
      typeof content === 'string'
        ? this.service.ticketPost<Reply>(url, { body: content })
        : this.service.ticketPostImage<Reply>(url, filesBody(content));
    return sent.pipe(map(({ ticket_id }) => String(ticket_id) === ticket));
  }

  private furtherPage(path: string, page: number) {
    void this.dialogs.presentLoader();
    return this.page<Entry>(path, page).pipe(
      catchError(() => EMPTY),
      finalize(() => void this.dialogs.dismissLoader()),
    );
  }

  private page<T>(path: string, page: number) {
    return this.list<T>(page === 1 ? path : `${path}?page=${page}`);
  }

  private list<T>(path: string): Observable<T[]> {
    return this.service.ticketGet<T[]>(onServer('ticketUrl', path)).pipe(
      map(answer => {
        // Taken for an empty list, it would make the company a stranger, with a second contact for its next ticket.
        if (!Array.isArray(answer)) throw new Error('The helpdesk sent no list');
        return answer as T[];
      }),
    );
  }
}

interface Reply {
  ticket_id: number | string;
}

function filesBody(files: readonly File[]) {
  const body = new FormData();
  files.forEach(file => body.append('attachments[]', file));
  body.append('body', '.');
  return body;
}
