import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { pattern, readonly } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { map, of } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { readJson } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import {
  CertificateResponse,
  FitmentCertificate,
  buildCertificateRequest,
  FittedDevice,
  SavedCertificate,
} from './certificate';
import { createCertificatePrinter } from './certificate-paper.component';
import { FitmentCertificateComponent } from './fitment-certificate.component';

/** Delay before printing, in milliseconds. Gives the certificate time to appear in the popup first. */
const renderingTime = 1000;

/** Popup for creating or editing a device's fitment certificate. Once it's saved, the popup shows and prints it. */
@Component({
  selector: 'app-certificate-creation',
  imports: [FitmentCertificateComponent, IonButton, PopupComponent, recordParts],
  template: `
    @if (certificate(); as certificate) {
      <app-popup heading="Certificate">
        <app-fitment-certificate [certificate]="certificate" />
        <ion-button foot (click)="print(certificate)">Print</ion-button>
      </app-popup>
    } @else {
      @let fields = certificateForm.entries;
      <app-record-form popup heading="Certificate" [subject]="device().imei" [record]="certificateForm">
        <app-input label="Plate number" autocapitalize="characters" [formField]="fields.plateno" />
        <app-input label="IMEI" inputmode="numeric" [formField]="fields.imei" />
        <app-input label="Engine number" [formField]="fields.engineno" />
        <app-input label="Chassis number" [formField]="fields.chassisno" />
        <app-input label="Service engineer" [formField]="fields.service" />
        <app-input label="Panic buttons" inputmode="numeric" [formField]="fields.panicCount" />
      </app-record-form>
    }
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
  private readonly serverActions = inject(ServerActions);
  private readonly createdby = inject(DealerSession).dealer.userId;
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly popup = inject(Popup);
  protected readonly print = createCertificatePrinter();

  /** Vehicle data for a new certificate. Leave this out to load the stored certificate for editing. */
  readonly value = input<CertificateResponse>();
  readonly device = input.required<FittedDevice>();

  private readonly vehicleData = serverResource(() => {
    const device = this.device();
    const passedData = this.value();
    const vehicleData = passedData
      ? of(passedData)
      : this.serverActions.loadRecordToReplace<CertificateResponse>(buildCertificateRequest(device), {
          confirmIfEmpty: true,
        });
    return vehicleData.pipe(map(data => data && { ...data, imei: device.imei }));
  }, undefined);

  /** The vehicle data only includes a message if a certificate is already stored. */
  private readonly hasStoredCertificate = computed(() => !!this.vehicleData.value()?.message);

  protected readonly certificate = signal<FitmentCertificate | undefined>(undefined);
  protected readonly certificateForm = recordForm({
    editedRecord: this.vehicleData,
    defaults: () => ({ plateno: '', imei: '', engineno: '', chassisno: '', service: '', panicCount: '' }),
    fromRecord: ({ serviceengineername: service, paniccount }) => ({ service, panicCount: String(paniccount ?? '') }),
    optionalFields: ['panicCount'],
    allowMissingStoredValues: () => this.hasStoredCertificate(),
    rules: ({ imei, panicCount }) => {
      readonly(imei);
      pattern(panicCount, /^\d*$/, { message: 'Please enter a number' });
    },
    request: ({ service: serviceengineer, panicCount, ...entries }) => {
      const { renewalno } = this.device();
      // Only the "eSIM renewal" page passes a renewal number, which may be `null`.
      const isForRenewal = renewalno !== undefined;
      // For renewals, the panic button count is sent as a number, otherwise as a string. An empty or zero count is
      // always sent as the string "0".
      const panicButtons = isForRenewal ? Number(panicCount) : panicCount;
      const certificate: SavedCertificate = {
        ...entries,
        ...(isForRenewal && { renewalno: String(renewalno ?? '') }),
        serviceengineer,
        panicCount: panicButtons || '0',
        createdby: this.createdby,
      };
      return post('/global/saveCertificateDetails', certificate);
    },
    successResponse: 'Certificate Saved Successfully',
    noResponseHint: 'Please open the certificate again to see whether it was saved.',
    afterSaving: ({ certificatedetails }: CertificateResponse) => {
      this.certificate.set(readJson<FitmentCertificate>(certificatedetails));
      void this.printAndClose();
    },
  });

  /**
   * Prints the certificate, then closes the popup once the user has dismissed the success message. If the browser
   * blocks the print window, the popup stays open so the user can click "Print".
   */
  private async printAndClose() {
    const certificate = this.certificate();
    if (this.destroyRef.destroyed) return;
    const { alertClosed } = this.dialogs;
    await new Promise(resolve => setTimeout(resolve, renderingTime));
    const canClose = !certificate || (await this.print(certificate));
    await alertClosed;
    if (canClose) await this.popup.close();
  }
}
