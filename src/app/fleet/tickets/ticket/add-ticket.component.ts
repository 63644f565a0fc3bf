import { Component, inject } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { Helpdesk, Ticket } from '../helpdesk';

/** The server stores the user's e-mail address in the field `fax`. */
interface Profile {
  fax?: string | null;
  contactNo?: string | number | null;
}

/** Popup that adds a ticket. If the company has no contact in the helpdesk yet, it is added first. */
@Component({
  selector: 'app-add-ticket',
  imports: [recordParts],
  template: `
    <app-record-form popup noun="ticket" submitLabel="Create" [record]="ticket">
      <app-input label="Subject" [formField]="ticket.entries.subject" />
      <app-input label="Description" [lines]="6" [formField]="ticket.entries.description" />
    </app-record-form>
  `,
})
export class AddTicketComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly helpdesk = inject(Helpdesk);
  readonly popup = inject<Popup<Ticket>>(Popup);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);

  protected readonly ticket = recordForm({
    defaults: () => ({ subject: '', description: '' }),
    save: entries => this.createTicket(entries),
    afterSaving: (ticket: Ticket) => this.popup.close(ticket),
  });

  /** The entries of the last attempt. On a retry, the ticket may exist already, because only the response was lost. */
  private lastAttempt?: object;

  private async createTicket(entries: { subject: string; description: string }): Promise<Ticket | undefined> {
    const contact = this.session.getData('requesterId') ?? (await this.addContact());
    if (!contact) return undefined;
    const existingTicket =
      this.lastAttempt === entries
        ? await this.helpdesk.responseOrUndefined(this.helpdesk.newTicket(contact, entries.subject))
        : null;
    if (existingTicket === undefined) return undefined;
    this.lastAttempt = entries;
    const filed =
      existingTicket ?? (await this.helpdesk.responseOrUndefined(this.helpdesk.addTicket(contact, entries)));
    if (!filed) return undefined;
    if (filed.subject !== entries.subject) {
      return this.refuse('The helpdesk did not confirm the ticket. Please check the list before you send it again.');
    }
    void this.dialogs.presentToast('Ticket created successfully', 'success');
    return filed as Ticket;
  }

  private async addContact() {
    const { sessionNumber } = this.session;
    const { companyId, userId: userName } = this.session.user();
    const profile = await this.progress.track(
      this.server.loadRecord<Profile>(post('/user/getUserDetails', { userName, companyId })),
    );
    if (!profile) return this.refuse(noResponseText);
    const { fax: email, contactNo: mobile } = Object.keys(profile).length ? profile : { fax: '' };
    if (email === '') return this.refuse('Please update the email id and phone number in your profile');
    if (email == null) return this.refuse('Email id not available please add email in your profile');
    if (mobile == null) return this.refuse('Mobile id not available please add contact number in your profile');
    const contact = await this.helpdesk.responseOrUndefined(
      this.helpdesk.addContact({ name: companyId, email, mobile: String(mobile) }),
    );
    // Another company may have logged in during the request.
    if (!contact?.id || this.session.sessionNumber !== sessionNumber) return undefined;
    this.session.write('requesterId', contact.id);
    return contact.id;
  }

  private refuse(reason: string) {
    void this.dialogs.presentToast(reason, 'refusal');
    return undefined;
  }
}
