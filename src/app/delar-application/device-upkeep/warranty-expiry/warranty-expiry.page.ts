import { Component, computed, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { get, post, remove } from '@app/services/server/request';

/** A device's record in the inventory. */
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

const empty: StockRecord = {
  dateofpurchase: '',
  warrantyexpirydate: '',
  simcardno1: '',
  simcardno2: '',
  device_model: '',
  agency: '',
  current_agency: '',
  previous_agency: '',
};

/** Edits a device's record in the inventory, or removes the device from it. */
@Component({
  selector: 'app-warranty-expiry',
  imports: [FocusFirstEmpty, formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Warranty and inventory">
      <form class="panel" appFocusFirstEmpty ignoreUnsaved [formRoot]="search">
        <app-field-group heading="Device">
          <app-input label="IMEI" inputmode="numeric" [formField]="search.imeino" />
        </app-field-group>
        <footer>
          <ion-button type="submit" fill="outline">Search</ion-button>
          <ion-button class="destructive" fill="outline" (click)="delete()">Delete</ion-button>
        </footer>
      </form>
      @if (found(); as device) {
        <form class="panel" [formRoot]="stock">
          <app-field-group heading="Inventory record of {{ device.imeino }}">
            <app-input label="Date of purchase" [type]="device.purchaseType" [formField]="stock.dateofpurchase" />
            <app-input label="Warranty ends" [type]="device.warrantyType" [formField]="stock.warrantyexpirydate" />
            <app-input label="SIM number 1" inputmode="numeric" [formField]="stock.simcardno1" />
            <app-input label="SIM number 2" inputmode="numeric" [formField]="stock.simcardno2" />
            <app-input label="Device model" [formField]="stock.device_model" />
            <app-input label="Agency" [formField]="stock.agency" />
            <app-input label="Current agency" [formField]="stock.current_agency" />
            <app-input label="Previous agency" [formField]="stock.previous_agency" />
          </app-field-group>
          <footer>
            @if (isOther()) {
              <p role="status">You have entered another IMEI. Search for it before you save.</p>
            }
            <ion-button type="submit" [disabled]="isOther() || stock().submitting()">Save</ion-button>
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

  protected readonly search = form(signal({ imeino: '' }), { submission: { action: () => this.lookUp() } });
  private readonly imeino = computed(() => this.search.imeino().value());

  /** The device that the record below belongs to. */
  protected readonly found = signal<
    { imeino: string; hasSim: boolean; purchaseType: string; warrantyType: string } | undefined
  >(undefined);
  protected readonly isOther = computed(() => this.found()?.imeino !== this.imeino());

  private readonly draft = signal(empty);
  /** The SIM number is required only if the record has one, because stock uploads may lack it. */
  protected readonly stock = form(
    this.draft,
    ({ simcardno1 }) => required(simcardno1, { when: () => !!this.found()?.hasSim }),
    { submission: { action: () => this.save() } },
  );

  private async lookUp() {
    const imeino = this.imeino();
    this.found.set(undefined);
    if (!this.isWhole(imeino)) return;
    const { accepted, value } = await this.serverActions.send<Partial<StockRecord>>(
      get('/global/getWarrantyandSimcardno', { imeino }),
      { successResponse: { isSuccess: isRecord, message: '' }, loader: false, safeToRepeat: true },
    );
    if (!accepted) return;
    const keys = Object.keys(empty) as (keyof StockRecord)[];
    const record = Object.fromEntries(keys.map(key => [key, String(value![key] ?? '').trim()])) as never as StockRecord;
    this.stock().reset(record);
    this.found.set({
      imeino,
      hasSim: !!record.simcardno1,
      purchaseType: fieldFor(record.dateofpurchase),
      warrantyType: fieldFor(record.warrantyexpirydate),
    });
  }

  private async save() {
    const device = this.found();
    if (!device || this.isOther()) return;
    if (!(await this.questions.ask({ header: ' Confirm', message: 'Are you sure you want to Save?' }))) return;
    const record = { imeino: device.imeino, ...this.draft() };
    const isSaved = await this.serverActions.submit(post('/global/saveWarrantyandSimcardno', record), {
      successResponse: 'Sim Detail Updated Successfully',
      refusalMessages: 'Please Contact Support Team',
      howToCheck: 'Please search for the IMEI again to see whether it was saved.',
      retryWithoutAsking: true,
    });
    if (isSaved) this.clear();
  }

  protected async delete() {
    const imeino = this.imeino();
    if (!this.isWhole(imeino)) return;
    const question = { header: ' Confirm', message: 'Are you sure you want to Delete?', isDestructive: true };
    if (!(await this.questions.ask(question))) return;
    const isDeleted = await this.serverActions.submit(remove('/global/deleteImeinoFromInventory', { imeino }), {
      successResponse: 'IMEI No Deleted Successfully',
      howToCheck: 'Please search for the IMEI again to see whether it was deleted.',
    });
    if (isDeleted) this.clear();
  }

  private isWhole(imeino: string) {
    if (imeino.length === 15) return true;
    void this.dialogs.showConfirm('Enter the 15 Digit Imei Number', 'hint');
    return false;
  }

  private clear() {
    this.search().reset({ imeino: '' });
    this.stock().reset(empty);
    this.found.set(undefined);
  }
}

/**
 * Whether the response is a record. Anything else would appear as an empty record and replace the stored one when
 * saved.
 */
const isRecord = (answer: unknown, refusal: string) =>
  !refusal && Object.keys(empty).some(key => key in Object(answer));

/**
 * Returns the type of field for a date. Dates in an unusual format need a text field, because a date field would show
 * them as empty.
 */
const fieldFor = (day: string) => (!day || /^\d{4}-\d\d-\d\d$/.test(day) ? 'date' : 'text');
