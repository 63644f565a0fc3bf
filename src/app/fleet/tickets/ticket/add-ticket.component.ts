import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { catchError, firstValueFrom, Observable, of } from 'rxjs';
import { formParts } from '@app/blocks/form/form-parts';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Dialogs, silence } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Helpdesk, Ticket } from '../helpdesk';

/** The profile keeps the e-mail address in the field for the fax number. */
interface Profile {
  fax?: string | null;
  contactNo?: string | null;
}

/** Files a ticket, and makes the company known to the helpdesk where it is not yet. */
@Component({
  selector: 'app-add-ticket',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup heading="New ticket">
      <form id="ticket" [formRoot]="ticket">
        <app-input label="Subject" [formField]="ticket.subject" />
        <app-input label="Description" [lines]="6" [formField]="ticket.description" />
      </form>
      <ion-button foot type="submit" form="ticket" [disabled]="!ticket().valid() || ticket().submitting()">
        Create
      </ion-button>
    </app-popup>
  `,
})
export class AddTicketComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly helpdesk = inject(Helpdesk);
  readonly popup = inject<Popup<Ticket>>(Popup);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly entries = signal({ subject: '', description: '' });
  protected readonly ticket = form(
    this.entries,
    path => {
      required(path.subject);
      required(path.description);
    },
    { submission: { action: () => (this.popup.saving = this.createTickets()) } },
  );

  private async createTickets() {
    const entries = this.entries();
    const contact = this.session.data('requesterId') ?? (await this.addContact());
    if (!contact) return;
    const filed = await answerOf(this.helpdesk.addTicket(contact, entries));
    if (!filed) return;
    if (filed.subject !== entries.subject) {
      this.refuse('The helpdesk did not confirm the ticket. Please look for it in the list first.');
      return;
    }
    void this.dialogs.presentToast('Ticket created successfully', 'success');
    await this.popup.close(filed as Ticket);
  }

  private async addContact() {
    const { endings } = this.session;
    const { companyId, userId: userName } = this.session.user();
    const reply = await firstValueFrom(
      this.server.reply<Profile | ''>(post('/user/getUserDetails', { userName, companyId })),
    );
    if (!reply.answered) return this.refuse(silence);
    const { fax: email, contactNo: mobile } = reply.value || { fax: '' };
    if (email === '') return this.refuse('Please update the email id and phone number in your profile');
    if (email == null) return this.refuse('Email id not available please add email in your profile');
    if (mobile == null) return this.refuse('Mobile id not available please add email in your profile');
    const contact = await answerOf(this.helpdesk.addContact({ name: companyId, email, mobile }));
    // Another company may have logged in meanwhile.
    if (!contact?.id || this.session.endings !== endings) return undefined;
    this.session.write('requesterId', contact.id);
    return contact.id;
  }

  private refuse(reason: string) {
    void this.dialogs.presentToast(reason, 'refusal');
    return undefined;
  }
}

/** The user has heard of a failure already. */
const answerOf = <T>(answer: Observable<T>) => firstValueFrom(answer.pipe(catchError(() => of(undefined))));
