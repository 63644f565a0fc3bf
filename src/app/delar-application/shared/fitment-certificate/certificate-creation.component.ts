import { Component, DestroyRef, inject, input, linkedSignal, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Dialogs } from '@app/services/dialogs';
import { parseJson } from '@app/services/json';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { CertificateAnswer, FitmentCertificate, FittedDevice, SavedCertificate } from './certificate';
import { certificatePrinting } from './certificate-paper.component';
import { FitmentCertificateComponent } from './fitment-certificate.component';

const saved = 'Certificate Saved Successfully';

/** Makes a device's certificate, shows it and prints it. */
@Component({
  selector: 'app-certificate-creation',
  imports: [FitmentCertificateComponent, formParts, IonButton, PopupComponent],
  template: `
    <app-popup heading="Certificate">
      @if (certificate(); as certificate) {
        <app-fitment-certificate [of]="certificate" />
      } @else {
        <form id="certificate" [formRoot]="entries">
          <app-input label="Plate number" [formField]="entries.plateno" />
          <app-input label="IMEI" inputmode="numeric" [formField]="entries.imei" />
          <app-input label="Engine number" [formField]="entries.engineno" />
          <app-input label="Chassis number" [formField]="entries.chassisno" />
          <app-input label="Service engineer" [formField]="entries.service" />
          <app-input label="Panic buttons" inputmode="numeric" [formField]="entries.panicCount" />
        </form>
      }
      @if (certificate(); as certificate) {
        <ion-button foot (click)="print(certificate)">Print</ion-button>
      } @else {
        <ion-button foot type="submit" form="certificate" [disabled]="!entries().valid() || entries().submitting()">
          Save
        </ion-button>
      }
    </app-popup>
  `,
  styles: `
    @page {
      size: auto;
      margin: 0;
      marks: none;
      widows: 0;
      orphans: 0;
    }
  `,
})
export class CertificateCreationComponent {
  private readonly answers = inject(Answers);
  private readonly createdby = inject(DealerSession).dealer.userId;
  private readonly dialogs = inject(Dialogs);
  private readonly left = inject(DestroyRef);
  private readonly popup = inject(Popup);
  protected readonly print = certificatePrinting();

  /** What the server knows already. */
  readonly value = input.required<CertificateAnswer>();
  readonly device = input.required<FittedDevice>();

  protected readonly certificate = signal<FitmentCertificate | undefined>(undefined);
  private readonly draft = linkedSignal(() => {
    const { plateno, imei, engineno, chassisno, serviceengineername: service, paniccount = '' } = this.value();
    return {
      plateno: plateno ?? '',
      imei: imei ?? '',
      engineno: engineno ?? '',
      chassisno: chassisno ?? '',
      service: service ?? '',
      panicCount: String(paniccount),
    };
  });
  protected readonly entries = form(
    this.draft,
    ({ plateno, imei, engineno, chassisno, service }) => {
      for (const path of [plateno, imei, engineno, chassisno, service]) required(path);
    },
    { submission: { action: () => this.save() } },
  );

  private async save() {
    const { service: serviceengineer, panicCount, ...entries } = this.draft();
    const { imei: _, ...renewal } = this.device();
    const certificate: SavedCertificate = {
      ...entries,
      ...renewal,
      serviceengineer,
      panicCount: panicCount || '0',
      createdby: this.createdby,
    };
    const { accepted, value } = await this.answers.send<CertificateAnswer>(
      post('/global/saveCertificateDetails', certificate),
      { accepted: { [saved]: saved } },
    );
    if (!accepted) return;
    this.certificate.set(parseJson<FitmentCertificate>(value?.certificatedetails));
    void this.finish();
  }

  /** Gives the certificate a second to be drawn. The popup goes with the message, unless printing needs a click. */
  private async finish() {
    let isBlocked = false;
    const printing = setTimeout(async () => {
      const certificate = this.certificate();
      if (certificate && !this.left.destroyed) isBlocked = !(await this.print(certificate));
    }, 1000);
    await this.dialogs.read;
    clearTimeout(printing);
    if (!isBlocked) await this.popup.close();
  }
}
