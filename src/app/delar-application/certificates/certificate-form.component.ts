import { Component, computed, effect, inject, input, signal, Signal, untracked, WritableSignal } from '@angular/core';
import { readonly, SchemaPath } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { ServerActions } from '@app/blocks/server-actions';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { fromToday, upToToday } from '@app/blocks/form/days';
import { Popup } from '@app/blocks/popup/popup';
import { Questions } from '@app/blocks/questions';
import { RecordForm, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toDateFieldValue } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { put } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists, StockedDevice } from '../shared/dealers/dealer-lists';
import { CertificateKey, certificateSections, FitmentCertificate } from '../shared/fitment-certificate/certificate';
import { CertificateKind, Picture, pictureLabels } from './certificate-kinds';
import { buildCertificateRequest, parseCertificate } from './found-certificate';
import { formatRemainingValidity } from './remaining-validity';

/** Keys of a certificate's stored pictures. We send their values back unchanged when the certificate is saved. */
const storedPictureKeys = { vehicle: 'vehicleimage', capture: 'captureimage', camera: 'cameraimage' } as const;
type StoredPictureKey = (typeof storedPictureKeys)[Picture];
type Entries = Record<CertificateKey | StoredPictureKey, string>;

const endDateKeys: readonly string[] = ['RenewalDate', 'validupto', 'warrantyupto'] satisfies CertificateKey[];
const dateKeys = ['RegistraionDate', ...endDateKeys];
const numericKeys: readonly string[] = [
  'imeiNumber',
  'Cameraimei',
  'Pincode',
  'DeviceManufactureYear',
  'paniccount',
  'AadharNo',
] satisfies CertificateKey[];
const inputTypes: Partial<Record<CertificateKey, string>> = { PhoneNo: 'tel', Emailid: 'email' };

/**
 * Converts a stored date for use in a date field. Some certificates contain other text instead of a date, which becomes
 * an empty string.
 */
function toDateEntry(storedDate?: string | number) {
  const date = toDateFieldValue(storedDate);
  return /^\d{4}-\d\d-\d\d$/.test(date) ? date : '';
}

/** SIM numbers to copy from the inventory into a new certificate, as pairs of certificate key and inventory key. */
const simNumberKeys = [
  ['Sim1', 'simCardNo'],
  ['Sim2', 'additionalSimcard1'],
] as const;

interface CertificateForm {
  kind: CertificateKind;
  certificate: RecordForm<FitmentCertificate, Entries>;
  chosenPictures: Record<Picture, WritableSignal<File | undefined>>;
  /** The device's manufacturer, model and SIM cards according to the inventory. */
  deviceDescription: Signal<string>;
}

/**
 * Creates the form for a device's certificate. It edits the certificate stored for this IMEI, or adds one if there is
 * none. Popups show the form with `app-certificate-form`.
 */
export function createCertificateForm(kind: CertificateKind, imei: Signal<string>): CertificateForm {
  const serverActions = inject(ServerActions);
  const lists = inject(DealerLists);
  const { companySuffix } = inject(DealerSession).dealer;
  const popup = inject<Popup<string>>(Popup);
  const questions = inject(Questions);
  const router = inject(Router);

  const pictureKeys = kind.pictures.map(picture => storedPictureKeys[picture]);
  const keys = [...kind.requiredFields, ...kind.optionalFields, ...pictureKeys];
  const hasPanicCount = keys.includes('paniccount');
  const chosenPictures = {
    vehicle: signal<File | undefined>(undefined),
    capture: signal<File | undefined>(undefined),
    camera: signal<File | undefined>(undefined),
  };

  const storedCertificate = serverResource(() => {
    if (!imei()) return undefined;
    const request = buildCertificateRequest(imei(), companySuffix);
    return serverActions.loadRecordToReplace(request, { unwrapRecord: parseCertificate });
  }, undefined);

  const certificate: CertificateForm['certificate'] = recordForm<FitmentCertificate, Entries>({
    editedRecord: storedCertificate,
    defaults: () =>
      ({
        ...Object.fromEntries(keys.map(key => [key, ''])),
        ...(hasPanicCount && { paniccount: '0' }),
        imeiNumber: imei(),
      }) as Entries,
    fromRecord: stored => ({
      imeiNumber: imei(),
      ...Object.fromEntries(dateKeys.map(key => [key, toDateEntry(stored[key as CertificateKey])])),
    }),
    optionalFields: [...kind.optionalFields, ...Object.values(storedPictureKeys)],
    allowMissingStoredValues: true,
    rules: path => {
      const fields = path as Record<string, SchemaPath<string>>;
      readonly(fields['imeiNumber'], () => !!certificate.editedRecord());
      for (const key of keys) {
        if (endDateKeys.includes(key)) fromToday(fields[key]);
        else if (key === 'RegistraionDate') upToToday(fields[key]);
      }
    },
    beforeSaving: entries => {
      const endDate = entries[kind.endDateField];
      const areAllPicturesChosen = kind.pictures.every(picture => chosenPictures[picture]());
      const mayLosePictures = !!certificate.editedRecord() && !areAllPicturesChosen;
      const messages = [
        endDate && formatRemainingValidity(endDate),
        mayLosePictures && 'Saved pictures that you have not replaced may be lost.',
      ];
      return questions.ask({
        header: 'Are You Sure',
        subHeader: endDate && 'Certificate Valid Date is',
        message: messages.filter(Boolean).join('\n'),
      });
    },
    request: (entries, stored) => {
      const path = stored ? serverPaths.certificateUpdate : serverPaths.certificateAddition;
      const { vehicle, capture, camera } = chosenPictures;
      const pictures = { vehicle: vehicle(), capture: capture(), camera: camera() };
      const record = {
        ...addStoredFields(entries, stored),
        EngineNo: entries.EngineNo || 'N/A',
        ...(hasPanicCount && { paniccount: entries.paniccount || '0' }),
      };
      return put(path, buildDocumentBody(pictures, record));
    },
    successResponse: (_, stored) => ({ Success: `Certificate ${stored ? 'Updated' : 'Added'} Sucessfully` }),
    refusalMessages: kind.refusalMessages?.added,
    optionsWhenEditing: { refusalMessages: kind.refusalMessages?.updated },
    afterSaving: (_, { imeiNumber }) => {
      const wasOpenedByUrl = router.url.startsWith(`${kind.path}/`);
      if (!wasOpenedByUrl) return popup.close(imeiNumber);
      return router.navigateByUrl(kind.path, { state: { imeiNumber }, replaceUrl: true });
    },
  });

  const enteredImei = computed(() => certificate.entries.imeiNumber().value());
  const device = serverResource(() => {
    const isComplete = /^\d{15}$/.test(enteredImei());
    return isComplete ? lists.loadInventoryDevice(enteredImei()) : undefined;
  }, {});
  prefillSimNumbers(certificate, device.value);
  return { kind, certificate, chosenPictures, deviceDescription: computed(() => describeDevice(device.value())) };
}

/**
 * Fills in a new certificate's SIM numbers from the inventory, and updates them when the user enters another IMEI.
 * Doesn't overwrite numbers that the user has typed.
 */
function prefillSimNumbers({ entries, source }: CertificateForm['certificate'], device: Signal<StockedDevice>) {
  let previousDevice: StockedDevice = {};
  effect(() => {
    const currentDevice = device();
    // Read `source` rather than `editedRecord`, so that this also runs again after the form was cleared because there's
    // no certificate yet.
    if (source().editedRecord) return;
    for (const [certificateKey, inventoryKey] of simNumberKeys) {
      const previousNumber = String(previousDevice[inventoryKey] ?? '');
      const currentNumber = String(currentDevice[inventoryKey] ?? '');
      const entry = entries[certificateKey]?.().value;
      // Only some certificate forms have these fields.
      if (!entry) continue;
      const enteredNumber = untracked(entry);
      const hasUserEntry = enteredNumber !== '' && enteredNumber !== previousNumber;
      if (!hasUserEntry) entry.set(currentNumber);
    }
    previousDevice = currentDevice;
  });
}

/**
 * Adds the fields that the form doesn't show, because the server replaces the whole certificate. Unchanged dates keep
 * their stored format.
 */
function addStoredFields(entries: Entries, storedCertificate: FitmentCertificate = {}) {
  // Don't send `renewalCount` back, because `parseCertificate` may have copied it from the response around the
  // certificate.
  const { renewalCount: _, ...storedFields } = storedCertificate;
  const unchangedDates = Object.entries(storedFields).filter(([key, storedDate]) => {
    const isDate = dateKeys.includes(key) && !!storedDate;
    return isDate && toDateEntry(storedDate) === entries[key as CertificateKey];
  });
  return { ...storedFields, ...entries, ...(Object.fromEntries(unchangedDates) as Partial<Entries>) };
}

function describeDevice(device: StockedDevice) {
  const parts = [
    joinTexts(device.manufacturerName, device.modelName),
    device.simCardNo && joinTexts('SIM', device.simCardNo, device.provider),
    device.additionalSimcard1 && joinTexts('SIM', device.additionalSimcard1, device.additionalProvider1),
  ];
  return parts.filter(Boolean).join(', ');
}

const joinTexts = (...texts: (string | undefined)[]) => texts.filter(Boolean).join(' ');

@Component({
  selector: 'app-certificate-form',
  imports: [recordParts],
  template: `
    @let form = certificateForm();
    <app-record-form
      popup
      size="large"
      noun="fitment certificate"
      [subject]="form.certificate.editedRecord()?.imeiNumber"
      [record]="form.certificate"
    >
      @for (section of sections(); track section.heading) {
        <app-field-group [heading]="section.heading">
          @for (field of section.fields; track field.key) {
            <app-input
              [label]="field.label"
              [type]="field.type"
              [inputmode]="field.inputmode"
              [autocapitalize]="field.key === 'RegistraionNo' ? 'characters' : undefined"
              [hint]="field.key === 'imeiNumber' ? form.deviceDescription() : ''"
              [formField]="form.certificate.entries[field.key]"
            />
          }
        </app-field-group>
      }
      <app-field-group heading="Pictures">
        @for (picture of form.kind.pictures; track picture) {
          <app-document-field
            accept="image/*"
            [label]="pictureLabels[picture]"
            [(value)]="form.chosenPictures[picture]"
          />
        }
      </app-field-group>
    </app-record-form>
  `,
})
export class CertificateFormComponent {
  readonly certificateForm = input.required<CertificateForm>();

  protected readonly pictureLabels = pictureLabels;
  protected readonly sections = computed(() => {
    const { requiredFields, optionalFields } = this.certificateForm().kind;
    const shownKeys = [...requiredFields, ...optionalFields];
    return Object.entries(certificateSections)
      .map(([heading, labels]) => ({
        heading,
        fields: describeFields(labels).filter(({ key }) => shownKeys.includes(key)),
      }))
      .filter(({ fields }) => fields.length);
  });
}

/** Describes the fields in a section, including which type of input each one needs. */
const describeFields = (labels: Partial<Record<CertificateKey, string>>) =>
  (Object.entries(labels) as [CertificateKey, string][]).map(([key, label]) => ({
    key,
    label,
    type: dateKeys.includes(key) ? 'date' : (inputTypes[key] ?? 'text'),
    inputmode: numericKeys.includes(key) ? 'numeric' : undefined,
  }));
