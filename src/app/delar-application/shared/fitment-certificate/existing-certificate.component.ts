import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { FitmentCertificate } from './certificate';
import { createCertificatePrinter } from './certificate-paper.component';
import { FitmentCertificateComponent } from './fitment-certificate.component';

/** Shows a device's existing certificate, which can be printed again or edited. */
@Component({
  selector: 'app-existing-certificate',
  imports: [FitmentCertificateComponent, IonButton, PopupComponent],
  template: `
    <app-popup heading="Certificate">
      <p>{{ message() }}</p>
      @if (certificate(); as certificate) {
        <app-fitment-certificate [certificate]="certificate" />
      }
      <ion-button foot fill="outline" (click)="popup.close()">Cancel</ion-button>
      <ion-button foot fill="outline" (click)="popup.close('edit')">Edit</ion-button>
      <ion-button foot [disabled]="!certificate()" (click)="print(certificate()!)">Re-Print</ion-button>
    </app-popup>
  `,
})
export class ExistingCertificateComponent {
  readonly popup = inject<Popup<'edit'>>(Popup);
  protected readonly print = createCertificatePrinter();

  readonly message = input('');
  /** `undefined` if the server's certificate is missing or can't be parsed. */
  readonly certificate = input<FitmentCertificate>();
}
