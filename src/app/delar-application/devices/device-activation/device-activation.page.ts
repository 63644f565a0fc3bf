import { Component, DestroyRef, inject, linkedSignal, signal } from '@angular/core';
import { form, maxLength, minLength, pattern, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { ServerActions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { DocumentFieldComponent } from '@app/blocks/document-field/document-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { put } from '@app/services/server/request';
import { calculateActivationProgress, emailPattern, emptyActivation } from './activation-progress';

type Section = 'person' | 'documents' | 'asset' | 'files';

/** Ten digits, with an optional "0" or "+91" in front. */
const mobilePattern = /^(\+91-?|0)?\d{10}$/;

/** Activates a device for a customer. The customer's documents are uploaded along with the form. */
@Component({
  selector: 'app-device-activation',
  imports: [ChoiceFieldComponent, DocumentFieldComponent, formParts, IonButton, IonIcon, IonProgressBar, PageComponent],
  templateUrl: './device-activation.page.html',
  styleUrl: './device-activation.page.css',
})
export class DeviceActivationPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly router = inject(Router);

  protected readonly proofTypes = ['AADHAAR NO', 'DRIVINGLICENCE NO', 'VOTERID NO', 'PASSPORT NO'];
  protected readonly openSections = signal<Record<Section, boolean>>({
    person: true,
    documents: false,
    asset: false,
    files: false,
  });
  protected readonly documents = signal<readonly File[]>([]);

  private readonly entries = signal(emptyActivation);
  protected readonly device = form(
    this.entries,
    ({ customerName, mobile, mail, address, proof, proofNumber, imeiNO, vehNo, ChassisNo, EngineNo }) => {
      for (const field of [customerName, address, proof, proofNumber, imeiNO, vehNo, ChassisNo, EngineNo]) {
        required(field);
      }
      minLength(imeiNO, 15, { message: 'Please enter 15 characters' });
      maxLength(imeiNO, 15, { message: 'Please enter 15 characters' });
      pattern(mobile, mobilePattern, { message: 'Please enter 10 digits' });
      pattern(mail, emailPattern, { message: 'Please enter a valid e-mail address' });
      minLength(proofNumber, 8, { message: 'Please enter at least 8 characters' });
      minLength(vehNo, 4, { message: 'Please enter at least 4 characters' });
    },
    {
      submission: {
        onInvalid: () => {
          this.openSectionsWithRequiredFields();
          // The documents are in a separate form, so mark them as touched here to show the user if they're missing.
          this.documentsField().markAsTouched();
        },
        action: () => this.activateDevice(),
      },
    },
  );

  protected readonly documentsField = form(this.documents, documents => {
    required(documents);
    minLength(documents, 1, { message: 'Please add a document' });
  });

  /**
   * Value of the progress bar. It stays at 0 until the user first changes something, and shows 0.1 less than the actual
   * progress right after a document is removed.
   */
  protected readonly progress = linkedSignal<{ entries: typeof emptyActivation; documentCount: number }, number>({
    source: () => ({ entries: this.entries(), documentCount: this.documents().length }),
    computation: ({ entries, documentCount }, previous) => {
      if (!previous) return 0;
      const isDocumentRemoved = documentCount < previous.source.documentCount;
      return calculateActivationProgress(entries) - (isDocumentRemoved ? 0.1 : 0);
    },
  });

  /** Keeps `openSections` in sync when the user opens or closes a section. */
  protected storeSectionState(section: Section, toggleEvent: Event) {
    const { open } = toggleEvent.target as HTMLDetailsElement;
    this.openSections.update(sections => ({ ...sections, [section]: open }));
  }

  /**
   * Opens every section that can contain invalid fields. The first invalid field gets the focus, which only works if
   * the field is visible.
   */
  private openSectionsWithRequiredFields() {
    this.openSections.update(sections => ({ ...sections, person: true, documents: true, asset: true }));
  }

  protected showChosenFiles() {
    this.openSections.update(sections => ({ ...sections, person: false, files: true }));
  }

  private async activateDevice() {
    if (!this.documents().length) return this.dialogs.presentToast('please insert one document ', 'error');
    void this.dialogs.presentToast('please wait until the process is finished');

    const { imeiNO, customerName, address, mobile, EngineNo, ChassisNo, vehNo, proof, proofNumber } = this.entries();
    // Send `null` if the user never typed a mobile number, but an empty string if they typed one and then deleted it.
    const hasTypedMobile = this.device.mobile().dirty();
    const proofType = proof;
    const record = {
      imeiNO,
      customerName,
      address,
      mobile: hasTypedMobile ? mobile : null,
      EngineNo,
      ChassisNo,
      vehicleNo: vehNo,
      // The proof type itself is the key, e.g. "PASSPORT NO".
      [proofType]: proofNumber,
    };
    const request = put('/site/insert/s3', buildDocumentBody({ file: this.documents() }, record));
    const isActivated = await this.serverActions.submit(request, {
      successResponse: { Success: 'device activated' },
      refusalMessages: 'please give an valid details to activate',
      showMessageAs: 'toast',
      loader: false,
    });
    const isPageOpen = !this.destroyRef.destroyed;
    if (isActivated && isPageOpen) await this.router.navigateByUrl('/dashboard');
  }
}
