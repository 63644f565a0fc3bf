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
import { certificateIn, certificateRequest, FoundCertificate } from './found-certificate';

interface CertificateSearch {
  kind: CertificateKind;
  found: SearchResource<FitmentCertificate, 'imeiNo'>;
  print: (certificate: FitmentCertificate) => Promise<boolean>;
  add: () => void;
  edit?: () => void;
}

/**
 * Creates the search for a device's certificate, with the buttons that print it and open the form. Pages show it with
 * `app-certificate-search`.
 */
export function certificateSearch(
  kind: CertificateKind,
  form: Type<{ value: InputSignal<string> }>,
): CertificateSearch {
  const { userId } = inject(DealerSession).dealer;
  const place = inject(DestroyRef);
  const popups = inject(Popups);
  const requestFor = certificateRequest();
  const note = kind.isDated ? `Printed on ${formatDateTime(new Date())} for ${userId}` : '';

  const found = searchResource<FitmentCertificate, 'imeiNo'>({
    fields: { imeiNo: { label: 'IMEI', kind: 'number' } },
    validate: ({ imeiNo }) => !imeiNo && 'please check the Imei number',
    request: ({ imeiNo }) => requestFor(imeiNo),
    isSuccess: answer =>
      (answer as FoundCertificate).message === 'Success' || !!certificateIn(answer as FoundCertificate),
    parseRows: answer => {
      const certificate = certificateIn((answer ?? {}) as FoundCertificate);
      return certificate && (Object.keys(certificate).length ? [certificate] : []);
    },
    nothingFoundMessage: 'Imei not available press add button to add a Certificate',
    clearRowsOn: 'start',
  });
  const { imeiNumber } = (history.state ?? {}) as { imeiNumber?: string };
  if (kind.goesOn && imeiNumber) found.setEntry('imeiNo', imeiNumber);

  /** Opens the form. Returns the IMEI of the saved certificate, or `undefined` if the user cancels. */
  const open = async (value: string) => {
    const saved = await popups.open(form, { value });
    if (saved) found.setEntry('imeiNo', saved);
    return saved;
  };
  const add = async () => {
    // If the search found no certificate, start the new one with the IMEI that was searched for.
    if (await open(found.value().length ? '' : found.entries.imeiNo)) found.search();
  };
  const edit = async () => {
    await open(found.entries.imeiNo);
    if (!place.destroyed) found.search();
  };
  return {
    kind,
    found,
    print: createCertificatePrinter({ ...kind.print, note }),
    add: () => void add(),
    edit: kind.edits ? () => void edit() : undefined,
  };
}

@Component({
  selector: 'app-certificate-search',
  imports: [ResourceStatusComponent, FitmentCertificateComponent, IonButton, IonIcon, PageComponent, SearchComponent],
  template: `
    @let page = search();
    <app-page [width]="certificate() ? 'reading' : 'full'" [heading]="page.kind.heading" [back]="page.kind.back">
      <div>
        <app-search [resource]="page.found">
          <ion-button class="tool" fill="outline" (click)="page.add()">
            <ion-icon slot="start" name="add-outline" aria-hidden="true" />Add
          </ion-button>
          @if (page.edit; as edit) {
            <ion-button class="tool" fill="outline" (click)="edit()">
              <ion-icon slot="start" name="create-outline" aria-hidden="true" />Edit
            </ion-button>
          }
          @if (certificate(); as certificate) {
            <ion-button class="tool" (click)="page.print(certificate)">
              <ion-icon slot="start" name="print-outline" aria-hidden="true" />Print
            </ion-button>
          }
        </app-search>
      </div>
      <app-resource-status
        fills
        prompt="Search for an IMEI to see the certificate of its vehicle."
        [resource]="page.found"
      >
        @if (certificate(); as certificate) {
          <app-fitment-certificate class="panel" [certificate]="certificate" [code]="code()" />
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

  protected readonly certificate = computed((): FitmentCertificate | undefined => this.search().found.value()[0]);
  protected readonly code = computed(() => this.search().kind.print?.buildQrCodeText ?? buildQrCodeText);
}
