import { Component, computed, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Questions } from '@app/blocks/questions';
import { UnsavedPageChanges } from '@app/blocks/unsaved-page-changes';
import { Dialogs } from '@app/services/dialogs';
import { get, post, remove } from '@app/services/server/request';

/** A device's inventory record. */
export interface StockRecord {
  dateofpurchase: string;
  warrantyexpirydate: string;
  simcardno1: string;
  simcardno2: string;
  device_model: string;
  agency: string;
  current_agency: string;
  previous_agency: string;
}

const emptyStockRecord: StockRecord = {
  dateofpurchase: '',
  warrantyexpirydate: '',
  simcardno1: '',
  simcardno2: '',
  device_model: '',
  agency: '',
  current_agency: '',
  previous_agency: '',
};

const stockRecordKeys = Object.keys(emptyStockRecord) as (keyof StockRecord)[];

interface LoadedDevice {
  imeino: string;
  hasSim: boolean;
  purchaseDateInputType: 'date' | 'text';
  warrantyDateInputType: 'date' | 'text';
}

/** Edits a device's inventory record, or removes the device from the inventory. */
@Component({
  selector: 'app-warranty-expiry',
  imports: [FocusFirstEmpty, formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Warranty and inventory">
      <form class="panel" appFocusFirstEmpty ignoreUnsaved [formRoot]="searchForm">
        <app-field-group heading="Device">
          <app-input label="IMEI" inputmode="numeric" [formField]="searchForm.imeino" />
        </app-field-group>
        <footer>
          <ion-button type="submit" fill="outline">Search</ion-button>
          <ion-button class="destructive" fill="outline" (click)="deleteDevice()">Delete</ion-button>
        </footer>
      </form>
      @if (loadedDevice(); as device) {
        <form class="panel" [formRoot]="stockRecordForm">
          <app-field-group heading="Inventory record of {{ device.imeino }}">
            <app-input
              label="Date of purchase"
              [type]="device.purchaseDateInputType"
              [formField]="stockRecordForm.dateofpurchase"
            />
            <app-input
              label="Warranty ends"
              [type]="device.warrantyDateInputType"
              [formField]="stockRecordForm.warrantyexpirydate"
            />
            <app-input label="SIM number 1" inputmode="numeric" [formField]="stockRecordForm.simcardno1" />
            <app-input label="SIM number 2" inputmode="numeric" [formField]="stockRecordForm.simcardno2" />
            <app-input label="Device model" [formField]="stockRecordForm.device_model" />
            <app-input label="Agency" [formField]="stockRecordForm.agency" />
            <app-input label="Current agency" [formField]="stockRecordForm.current_agency" />
            <app-input label="Previous agency" [formField]="stockRecordForm.previous_agency" />
          </app-field-group>
          <footer>
            @if (isImeiChanged()) {
              <p role="status">You have entered another IMEI. Search for it before you save.</p>
            }
            <ion-button type="submit" [disabled]="isImeiChanged() || stockRecordForm().submitting()">Save</ion-button>
          </footer>
        </form>
      }
    </app-page>
  `,
})
export class WarrantyExpiryPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly pageChanges = inject(UnsavedPageChanges);

  protected readonly searchForm = form(signal({ imeino: '' }), {
    submission: { action: () => this.loadStockRecord() },
  });
  private readonly imeino = computed(() => this.searchForm.imeino().value());

  /** The device whose inventory record is shown, if any. */
  protected readonly loadedDevice = signal<LoadedDevice | undefined>(undefined);
  protected readonly isImeiChanged = computed(() => this.loadedDevice()?.imeino !== this.imeino());

  private readonly entries = signal(emptyStockRecord);
  /** Only requires the first SIM number if the stored record has one, so that incomplete records can be edited. */
  protected readonly stockRecordForm = form(
    this.entries,
    ({ simcardno1 }) => required(simcardno1, { when: () => !!this.loadedDevice()?.hasSim }),
    { submission: { action: () => this.saveStockRecord() } },
  );

  private async loadStockRecord() {
    if (!(await this.pageChanges.confirmLeaving())) return;
    const imeino = this.imeino();
    this.loadedDevice.set(undefined);
    if (!isCompleteImei(imeino)) return this.showIncompleteImeiHint();

    const { accepted, value: storedRecord } = await this.serverActions.send<Partial<StockRecord>>(
      get('/global/getWarrantyandSimcardno', { imeino }),
      { successResponse: { isSuccess: isStockRecord, message: noMessage }, loader: false, isIdempotent: true },
    );
    if (!accepted) return;

    const record = toStockRecord(storedRecord!);
    this.stockRecordForm().reset(record);
    this.loadedDevice.set({
      imeino,
      hasSim: !!record.simcardno1,
      purchaseDateInputType: chooseDateInputType(record.dateofpurchase),
      warrantyDateInputType: chooseDateInputType(record.warrantyexpirydate),
    });
  }

  private async saveStockRecord() {
    const device = this.loadedDevice();
    if (!device || this.isImeiChanged()) return;
    if (!(await this.questions.ask({ header: ' Confirm', message: 'Are you sure you want to Save?' }))) return;

    const record = { imeino: device.imeino, ...this.entries() };
    const isSaved = await this.serverActions.submit(post('/global/saveWarrantyandSimcardno', record), {
      successResponse: 'Sim Detail Updated Successfully',
      refusalMessages: 'Please Contact Support Team',
      noResponseHint: 'Please search for the IMEI again to see whether it was saved.',
      skipRetryConfirmation: true,
    });
    if (isSaved) this.clearForms();
  }

  protected async deleteDevice() {
    const imeino = this.imeino();
    if (!isCompleteImei(imeino)) return this.showIncompleteImeiHint();
    const question = { header: ' Confirm', message: 'Are you sure you want to Delete?', isDestructive: true };
    if (!(await this.questions.ask(question))) return;

    const isDeleted = await this.serverActions.submit(remove('/global/deleteImeinoFromInventory', { imeino }), {
      successResponse: 'IMEI No Deleted Successfully',
      noResponseHint: 'Please search for the IMEI again to see whether it was deleted.',
    });
    if (isDeleted) this.clearForms();
  }

  private showIncompleteImeiHint() {
    void this.dialogs.showAlert('Enter the 15 Digit Imei Number', 'hint');
  }

  private clearForms() {
    this.searchForm().reset({ imeino: '' });
    this.stockRecordForm().reset(emptyStockRecord);
    this.loadedDevice.set(undefined);
  }
}

const isCompleteImei = (imeino: string) => imeino.length === 15;

/**
 * Whether the response is an inventory record. Anything else would show up as an empty record, and saving that would
 * overwrite the stored one.
 */
const isStockRecord = (response: unknown, refusal: string) =>
  // `Object()` is needed because `in` throws an error for strings.
  !refusal && stockRecordKeys.some(key => key in Object(response));

/** Trims all fields, and adds empty strings for those that the server has left out. */
const toStockRecord = (response: Partial<StockRecord>) =>
  Object.fromEntries(stockRecordKeys.map(key => [key, String(response[key] ?? '').trim()])) as unknown as StockRecord;

/**
 * Picks the input type for a stored date. If the date has an unusual format, we need a text input, because a date input
 * would appear empty.
 */
const chooseDateInputType = (date: string) => (!date || /^\d{4}-\d\d-\d\d$/.test(date) ? 'date' : 'text');
