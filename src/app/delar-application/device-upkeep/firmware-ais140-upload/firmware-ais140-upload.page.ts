import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { DocumentFieldComponent } from '@app/blocks/document-field/document-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { choicesResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { PasswordPopupComponent } from './password-popup.component';

const emptyEntries = { manufacture: '', state: '', server: '', serviceprovider: '', reason: '' };

/**
 * Uploads firmware for the AIS-140 devices in a state, e.g. Karnataka. To save it, users have to enter a separate
 * upload password.
 */
@Component({
  selector: 'app-firmware-ais140-upload',
  imports: [ChoiceFieldComponent, DocumentFieldComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Firmware upload">
      <form class="panel" [formRoot]="firmware">
        <app-field-group heading="Firmware">
          <app-choice-field label="Manufacturer" [choices]="manufacturers" [formField]="firmware.manufacture" />
          <app-choice-field label="State" [choices]="states" [formField]="firmware.state" />
          <app-choice-field label="Backend server" [choices]="servers" [formField]="firmware.server" />
          <app-choice-field label="Service provider" [choices]="providers" [formField]="firmware.serviceprovider" />
          <app-document-field label="Firmware document" [formField]="fileupload" />
          <app-input label="Reason" [formField]="firmware.reason" />
        </app-field-group>
        <footer>
          <ion-button type="submit">Save</ion-button>
          <ion-button fill="outline" [disabled]="firmware().submitting()" (click)="clearForm()">Clear</ion-button>
        </footer>
      </form>
    </app-page>
  `,
})
export class FirmwareAis140UploadPage {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly manufacturers = ['QENTA', 'BRENK', 'HOLM'];
  protected readonly servers = choicesResource(() => get('/global/getfirmwarebackendserver'));
  protected readonly states = choicesResource(() => get('/global/getfirmwarestate'));
  protected readonly providers = choicesResource(() => get('/esim/getFirmwareServiceProvider'));

  private readonly document = signal<File | undefined>(undefined);
  protected readonly fileupload = form(this.document, document => required(document));
  private readonly entries = signal(emptyEntries);
  protected readonly firmware = form(
    this.entries,
    fields => {
      const { manufacture, state, server, serviceprovider, reason } = fields;
      for (const field of [manufacture, state, server, serviceprovider, reason]) required(field);
    },
    { submission: { onInvalid: () => this.showDocumentError(), action: () => this.uploadFirmware() } },
  );

  /**
   * Shows the error for a missing document. The other fields show their errors automatically, but the document belongs
   * to a separate form.
   */
  private showDocumentError() {
    this.fileupload().markAsTouched();
  }

  private async uploadFirmware() {
    const document = this.document();
    if (!document) return this.showDocumentError();
    const isPasswordCorrect = await this.popups.open(PasswordPopupComponent);
    if (!isPasswordCorrect) return;

    const { manufacture, state, serviceprovider, server, reason } = this.entries();
    const record = { manufacture, state, serviceprovider, backendserver: server, reason, createdby: this.userId };
    const body = buildDocumentBody({ firmwareuploaddocument: document }, record);
    const isSaved = await this.serverActions.submit(post('/global/savetFirmwareUploadDetails', body), {
      successResponse: 'Firmware Upload Successfully',
      noResponseHint: 'Please check Firmware to see whether it was saved.',
    });
    if (isSaved) this.clearForm();
  }

  protected clearForm() {
    this.firmware().reset(emptyEntries);
    this.fileupload().reset();
    this.document.set(undefined);
  }
}
