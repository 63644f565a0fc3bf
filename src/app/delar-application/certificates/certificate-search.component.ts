import { Component, computed, DestroyRef, inject, input, InputSignal, Type } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { SearchResource, searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { formatDateTime } from '@app/services/dates';
import { DealerSession } from '@app/services/session/dealer-session';
import { buildQrCodeText, FitmentCertificate } from '../shared/fitment-certificate/certificate';
import { createCertificatePrinter } from '../shared/fitment-certificate/certificate-paper.component';
import { FitmentCertificateComponent } from '../shared/fitment-certificate/fitment-certificate.component';
import { CertificateKind } from './certificate-kinds';
import { buildCertificateRequest, isCertificateResponse, parseCertificateList } from './found-certificate';

interface CertificateSearch {
  kind: CertificateKind;
  certificates: SearchResource<FitmentCertificate, 'imeiNo'>;
  print: (certificate: FitmentCertificate) => Promise<boolean>;
  add: () => void;
  /** `undefined` if the page has no "Edit" button. */
  edit?: () => void;
}

/**
 * Sets up a page's certificate search, including the actions for its "Add", "Edit" and "Print" buttons. Pages render it
 * with `app-certificate-search`.
 */
export function createCertificateSearch(
  kind: CertificateKind,
  formComponent: Type<{ value: InputSignal<string> }>,
): CertificateSearch {
  const { userId, companySuffix } = inject(DealerSession).dealer;
  const destroyRef = inject(DestroyRef);
  const popups = inject(Popups);

  const certificates = searchResource<FitmentCertificate, 'imeiNo'>({
    fields: { imeiNo: { label: 'IMEI', kind: 'number' } },
    validate: ({ imeiNo }) => (imeiNo ? undefined : 'please check the Imei number'),
    request: ({ imeiNo }) => buildCertificateRequest(imeiNo, companySuffix),
    isSuccess: isCertificateResponse,
    parseRows: parseCertificateList,
    nothingFoundMessage: 'Imei not available press add button to add a Certificate',
    keepRowsUntil: 'searchStarts',
  });
  const { imeiNumber: previouslySavedImei } = (history.state ?? {}) as { imeiNumber?: string };
  if (kind.prefillsSavedImei && previouslySavedImei) certificates.setEntry('imeiNo', previouslySavedImei);

  /** Opens the form. Returns the IMEI of the saved certificate, or `undefined` if the user cancels. */
  const openForm = async (imei: string) => {
    const savedImei = await popups.open(formComponent, { value: imei });
    if (savedImei) certificates.setEntry('imeiNo', savedImei);
    return savedImei;
  };
  const addCertificate = async () => {
    // Unless a certificate is already shown, prefill the form with the IMEI from the search field.
    const hasFoundCertificate = !!certificates.value().length;
    const savedImei = await openForm(hasFoundCertificate ? '' : certificates.entries.imeiNo);
    if (savedImei) certificates.search();
  };
  const editCertificate = async () => {
    await openForm(certificates.entries.imeiNo);
    if (!destroyRef.destroyed) certificates.search();
  };
  return {
    kind,
    certificates,
    print: createCertificatePrinter({
      ...kind.print,
      // This is a getter because the page may have been open for hours.
      get note() {
        return kind.hasPrintNote ? `Printed on ${formatDateTime(new Date())} for ${userId}` : '';
      },
    }),
    add: () => void addCertificate(),
    edit: kind.hasEditButton ? () => void editCertificate() : undefined,
  };
}

@Component({
  selector: 'app-certificate-search',
  imports: [ResourceStatusComponent, FitmentCertificateComponent, IonButton, IonIcon, PageComponent, SearchComponent],
  template: `
    @let kind = search().kind;
    <app-page [width]="certificate() ? 'reading' : 'full'" [heading]="kind.heading" [back]="kind.back">
      <div>
        <app-search [resource]="search().certificates">
          <ion-button class="tool" fill="outline" (click)="search().add()">
            <ion-icon slot="start" name="add-outline" aria-hidden="true" />Add
          </ion-button>
          @if (search().edit; as edit) {
            <ion-button class="tool" fill="outline" (click)="edit()">
              <ion-icon slot="start" name="create-outline" aria-hidden="true" />Edit
            </ion-button>
          }
          @if (certificate(); as certificate) {
            <ion-button class="tool" (click)="search().print(certificate)">
              <ion-icon slot="start" name="print-outline" aria-hidden="true" />Print
            </ion-button>
          }
        </app-search>
      </div>
      <app-resource-status
        fills
        prompt="Search for an IMEI to see the certificate of its vehicle."
        [resource]="search().certificates"
      >
        @if (certificate(); as certificate) {
          <app-fitment-certificate class="panel" [certificate]="certificate" [code]="buildQrCodeText()" />
        }
      </app-resource-status>
    </app-page>
  `,
  styles: `
    div {
      margin-bottom: 16px;
    }
  `,
})
export class CertificateSearchComponent {
  readonly search = input.required<CertificateSearch>();

  protected readonly certificate = computed(
    (): FitmentCertificate | undefined => this.search().certificates.value()[0],
  );
  protected readonly buildQrCodeText = computed(() => this.search().kind.print?.buildQrCodeText ?? buildQrCodeText);
}
