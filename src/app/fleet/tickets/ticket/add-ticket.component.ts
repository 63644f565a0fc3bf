import { Component, inject } from '@angular/core';
import { timeout } from 'rxjs';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session, User } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { Helpdesk, Ticket } from '../helpdesk';

interface Profile {
  /** Contains the e-mail address, in spite of its name. */
  fax?: string | null;
  contactNo?: string | number | null;
}

/** How long a new ticket may wait for the list of earlier ones, in milliseconds. Long lists take several requests. */
const listTimeout = 15_000;

const unconfirmedMessage = 'The helpdesk did not confirm the ticket. Please check the list before you send it again.';

/** Popup for creating a ticket. If the company isn't a helpdesk contact yet, we add the contact first. */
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
    save: formValue => this.createTicket(formValue),
    afterSaving: (ticket: Ticket) => this.popup.close(ticket),
  });

  /**
   * The form value that we last tried to submit. Every edit creates a new object, so if we get the same object again,
   * it's a retry.
   */
  private lastFormValue?: TicketFormValue;

  private async createTicket(formValue: TicketFormValue): Promise<Ticket | undefined> {
    const contactId = this.session.getData('requesterId') ?? (await this.findOrAddContact());
    if (!contactId) return undefined;

    const ticket = await this.addTicketOnce(contactId, formValue);
    if (!ticket) return undefined;
    const isConfirmed = ticket.subject === formValue.subject;
    if (!isConfirmed) return this.showError(unconfirmedMessage);
    void this.dialogs.presentToast('Ticket created successfully', 'success');
    return ticket as Ticket;
  }

  /**
   * Creates the ticket. On a retry, first checks whether the previous attempt created it after all, to avoid a
   * duplicate.
   */
  private async addTicketOnce(contactId: number, formValue: TicketFormValue) {
    const isRetry = this.lastFormValue === formValue;
    this.lastFormValue = formValue;
    if (isRetry) {
      const canTellNewTickets = this.helpdesk.hasLoadedTickets(contactId);
      const newTickets = await this.helpdesk.tryRequest(this.helpdesk.loadNewTickets(contactId, formValue.subject));
      // If the check fails, don't create the ticket, because it may already exist.
      if (!newTickets) return undefined;
      if (newTickets.length) {
        if (canTellNewTickets) return newTickets[0];
        // Not a toast, because the second click of a double click would then create the ticket again.
        void this.dialogs.showAlert(unconfirmedMessage, 'error');
        return undefined;
      }
    } else if (!this.helpdesk.hasLoadedTickets(contactId)) {
      // If the list failed to load, a retry couldn't tell this ticket from earlier ones with the same subject. If it
      // doesn't load now either, create the ticket anyway.
      await this.helpdesk.tryRequest(this.helpdesk.loadTickets(contactId).pipe(timeout(listTimeout)));
    }
    return this.helpdesk.tryRequest(this.helpdesk.addTicket(contactId, formValue));
  }

  /**
   * Looks up the company's helpdesk contact, or adds it if there is none, and stores its ID. Returns the ID, or
   * `undefined` if a request fails or the session ends in the meantime.
   */
  private async findOrAddContact() {
    const { sessionNumber } = this.session;
    const user = this.session.user();
    // The ticket list may have failed to load the contact. Don't add a second one, because the list would then only
    // show the tickets of the new contact.
    const existingContact = await this.helpdesk.tryRequest(this.helpdesk.findContact());
    const contact = existingContact === null ? await this.addContact(user) : existingContact;
    const isSameSession = this.session.sessionNumber === sessionNumber;
    if (!contact?.id || !isSameSession) return undefined;
    this.session.write('requesterId', contact.id);
    return contact.id;
  }

  /** Adds the company as a helpdesk contact. Returns `undefined` if that fails. */
  private async addContact({ companyId, userId: userName }: User) {
    const profile = await this.progress.track(
      this.server.loadRecord<Profile>(post('/user/getUserDetails', { userName, companyId })),
    );
    if (!profile) return this.showError(noResponseText);

    const profileError = findProfileError(profile);
    if (profileError) return this.showError(profileError);

    const { fax: email, contactNo: phoneNumber } = profile;
    return this.helpdesk.tryRequest(
      this.helpdesk.addContact({ name: companyId, email: email!, mobile: String(phoneNumber) }),
    );
  }

  private showError(message: string) {
    void this.dialogs.presentToast(message, 'error');
    return undefined;
  }
}

/**
 * Returns an error message if the profile lacks an e-mail address or phone number. An empty phone number is accepted.
 */
function findProfileError(profile: Profile) {
  const { fax: email, contactNo: phoneNumber } = profile;
  const isEmptyProfile = !Object.keys(profile).length;
  if (isEmptyProfile || email === '') return 'Please update the email id and phone number in your profile';
  if (email == null) return 'Email id not available please add email in your profile';
  if (phoneNumber == null) return 'Mobile id not available please add contact number in your profile';
  return undefined;
}

interface TicketFormValue {
  subject: string;
  description: string;
}
