import { Component, computed, effect, inject, input, signal, Signal, untracked } from '@angular/core';
import { readonly, SchemaPath } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { ServerActions } from '@app/blocks/server-actions';
import { documentBody } from '@app/blocks/document-field/document-body';
import { fromToday, upToToday } from '@app/blocks/form/days';
import { Popup } from '@app/blocks/popup/popup';
import { Questions } from '@app/blocks/questions';
import { RecordForm, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toDateFieldValue } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { put } from '@app/services/server/request';
import { DealerLists, StockedDevice } from '../shared/dealers/dealer-lists';
import { CertificateKey, certificateSections, FitmentCertificate } from '../shared/fitment-certificate/certificate';
import { CertificateKind, Picture, pictures } from './certificate-kinds';
import { certificateIn, certificateRequest } from './found-certificate';
import { validSpan } from './valid-span';

/** Keys of the pictures in a stored certificate. Their values are sent back unchanged when the certificate is saved. */
const storedPictures = { vehicle: 'vehicleimage', capture: 'captureimage', camera: 'cameraimage' } as const;
type StoredPicture = (typeof storedPictures)[Picture];
type Entries = Record<CertificateKey | StoredPicture, string>;

const comingDays: readonly string[] = ['RenewalDate', 'validupto', 'warrantyupto'] satisfies CertificateKey[];
const days = ['RegistraionDate', ...comingDays];
/**
 * Converts a stored date to the value of a date field. Returns an empty string for other texts, which some certificates
 * contain in place of a date.
 */
const dayIn = (written?: string | number) => /^\d{4}-\d\d-\d\d$/.exec(toDateFieldValue(written))?.[0] ?? '';
const numbers: readonly string[] = [
  'imeiNumber',
  'Cameraimei',
  'Pincode',
  'DeviceManufactureYear',
  'paniccount',
  'AadharNo',
] satisfies CertificateKey[];
const types: Partial<Record<CertificateKey, string>> = { PhoneNo: 'tel', Emailid: 'email' };

/** SIM numbers that a new certificate takes from the inventory: key in the certificate, key in the inventory. */
const simsInStock = [
  ['Sim1', 'simCardNo'],
  ['Sim2', 'additionalSimcard1'],
] as const;

interface CertificateForm {
  kind: CertificateKind;
  certificate: RecordForm<FitmentCertificate, Entries>;
  chosen: Record<Picture, ReturnType<typeof signal<File | undefined>>>;
  /** Summary of the device's inventory record: manufacturer, model and SIM cards. */
  device: Signal<string>;
}

/**
 * Creates the form for the certificate of the device with this IMEI. It edits the stored certificate, or adds one if
 * there is none. Popups show it with `app-certificate-form`.
 */
export function certificateForm(kind: CertificateKind, imei: Signal<string>): CertificateForm {
  const serverActions = inject(ServerActions);
  const lists = inject(DealerLists);
  const popup = inject<Popup<string>>(Popup);
  const questions = inject(Questions);
  const router = inject(Router);
  const requestFor = certificateRequest();
  const keys = [...kind.required, ...kind.optional, ...kind.pictures.map(picture => storedPictures[picture])];
  const chosen = { vehicle: picture(), capture: picture(), camera: picture() };

  const stored = serverResource(
    () => (imei() ? serverActions.loadForReplacement(requestFor(imei()), { read: certificateIn }) : undefined),
    undefined,
  );

  const certificate: CertificateForm['certificate'] = recordForm<FitmentCertificate, Entries>({
    record: stored,
    defaults: () =>
      ({
        ...Object.fromEntries(keys.map(key => [key, ''])),
        ...(keys.includes('paniccount') && { paniccount: '0' }),
        imeiNumber: imei(),
      }) as Entries,
    fromRecord: record => ({
      imeiNumber: imei(),
      ...Object.fromEntries(days.map(key => [key, dayIn(record[key as CertificateKey])])),
    }),
    optional: [...kind.optional, ...Object.values(storedPictures)],
    allowStoredGaps: true,
    rules: path => {
      const fields = path as Record<string, SchemaPath<string>>;
      readonly(fields['imeiNumber'], () => !!certificate.editedRecord());
      for (const key of keys) {
        if (comingDays.includes(key)) fromToday(fields[key]);
        else if (key === 'RegistraionDate') upToToday(fields[key]);
      }
    },
    beforeSaving: entries => {
      const losesPictures = certificate.editedRecord() && kind.pictures.some(name => !chosen[name]());
      const ends = entries[kind.ends];
      return questions.ask({
        header: 'Are You Sure',
        subHeader: ends && 'Certificate Valid Date is',
        message: [ends && validSpan(ends), losesPictures && 'Saved pictures that you have not replaced may be lost.']
          .filter(Boolean)
          .join('\n'),
      });
    },
    request: (entries, edited) =>
      put(
        edited ? provisionalPaths.certificateUpdate : provisionalPaths.certificateAddition,
        documentBody(
          { vehicle: chosen.vehicle(), capture: chosen.capture(), camera: chosen.camera() },
          {
            ...completed(entries, edited),
            EngineNo: entries.EngineNo || 'N/A',
            ...(keys.includes('paniccount') && { paniccount: entries.paniccount || '0' }),
          },
        ),
      ),
    successResponse: (_, edited) => ({ Success: `Certificate ${edited ? 'Updated' : 'Added'} Sucessfully` }),
    refusalMessages: kind.refusalMessages?.added,
    whenEditing: { refusalMessages: kind.refusalMessages?.updated },
    afterSaving: (_, { imeiNumber }) =>
      router.url.startsWith(`${kind.page}/`)
        ? router.navigateByUrl(kind.page, { state: { imeiNumber }, replaceUrl: true })
        : popup.close(imeiNumber),
  });

  const typed = computed(() => certificate.entries.imeiNumber().value());
  const device = serverResource(() => (/^\d{15}$/.test(typed()) ? lists.loadInventoryDevice(typed()) : undefined), {});
  let former: StockedDevice = {};
  effect(() => {
    const found = device.value();
    if (certificate.editedRecord()) return;
    for (const [key, sim] of simsInStock) {
      const entry = certificate.entries[key]?.().value;
      const [before, now] = [former, found].map(device => String(device[sim] ?? ''));
      if (entry && ['', before].includes(untracked(entry))) entry.set(now);
    }
    former = found;
  });
  return { kind, certificate, chosen, device: computed(() => summaryOf(device.value())) };
}

/**
 * Adds the fields that the form doesn't show, because the server replaces the whole certificate. Unchanged dates keep
 * the format in which they were stored.
 */
function completed(entries: Entries, { renewalCount: _counted, ...stored }: FitmentCertificate = {}) {
  const kept = Object.entries(stored).filter(
    ([key, day]) => days.includes(key) && day && dayIn(day) === entries[key as CertificateKey],
  );
  return { ...stored, ...entries, ...(Object.fromEntries(kept) as Partial<Entries>) };
}

const picture = () => signal<File | undefined>(undefined);

function summaryOf({ manufacturerName, modelName, ...sims }: StockedDevice) {
  const withProvider = (sim?: string, provider?: string) => sim && `SIM ${[sim, provider].filter(Boolean).join(' ')}`;
  return [
    [manufacturerName, modelName].filter(Boolean).join(' '),
    withProvider(sims.simCardNo, sims.provider),
    withProvider(sims.additionalSimcard1, sims.additionalProvider1),
  ]
    .filter(Boolean)
    .join(', ');
}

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
      @for (part of parts(); track part.name) {
        <app-field-group [heading]="part.name">
          @for (field of part.fields; track field.key) {
            <app-input
              [label]="field.label"
              [type]="field.type"
              [inputmode]="field.inputmode"
              [autocapitalize]="field.key === 'RegistraionNo' ? 'characters' : undefined"
              [hint]="field.key === 'imeiNumber' ? form.device() : ''"
              [formField]="form.certificate.entries[field.key]"
            />
          }
        </app-field-group>
      }
      <app-field-group heading="Pictures">
        @for (name of form.kind.pictures; track name) {
          <app-document-field accept="image/*" [label]="pictures[name]" [(value)]="form.chosen[name]" />
        }
      </app-field-group>
    </app-record-form>
  `,
})
export class CertificateFormComponent {
  readonly certificateForm = input.required<CertificateForm>();

  protected readonly pictures = pictures;
  protected readonly parts = computed(() => {
    const { required, optional } = this.certificateForm().kind;
    return Object.entries(certificateSections)
      .map(([name, titles]) => ({
        name,
        fields: (Object.entries(titles) as [CertificateKey, string][])
          .filter(([key]) => [...required, ...optional].includes(key))
          .map(([key, label]) => ({
            key,
            label,
            type: days.includes(key) ? 'date' : (types[key] ?? 'text'),
            inputmode: numbers.includes(key) ? 'numeric' : undefined,
          })),
      }))
      .filter(({ fields }) => fields.length);
  });
}
