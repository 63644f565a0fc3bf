import { DecimalPipe } from '@angular/common';
import { booleanAttribute, Component, computed, DestroyRef, ElementRef, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { formatCount } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { Overlays } from '../overlays';
import { SheetUpload } from './sheet-upload';

/**
 * Spreadsheet picker. Shows the chosen file's name and any errors, plus a button to upload the records unless a form
 * submits them.
 */
@Component({
  selector: 'app-sheet-chooser',
  imports: [DecimalPipe, IonButton, IonIcon, IonSpinner],
  template: `
    @let sheet = upload();
    @let sending = sheet.state() === 'sending';
    <input #chooser type="file" accept=".xlsx" hidden (change)="chooseFile(chooser)" />
    <ion-button class="tool" fill="outline" [disabled]="sending" (click)="chooser.click()">
      <ion-icon slot="start" name="document-outline" aria-hidden="true" />
      {{ sheet.chooseLabel }}
    </ion-button>
    @if (isPhone && !sheet.file() && (columns() || sheet.template)) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'Columns needed for “' + sheet.chooseLabel + '”'"
        [attr.aria-expanded]="showsColumns()"
        (click)="showsColumns.set(!showsColumns())"
      >
        <ion-icon name="information-circle-outline" aria-hidden="true" />
      </button>
    }
    <div class="file" role="status">
      @if (sheet.file(); as file) {
        <span class="name" [title]="file.name">{{ file.name }}</span>
        @if (sheet.state() === 'reading') {
          <span class="note"><ion-spinner name="lines-small" aria-hidden="true" /> Reading</span>
        } @else if (sheet.errorMessage()) {
          <span class="note problem">{{ sheet.errorMessage() }}</span>
        } @else {
          <span class="note">
            {{ formatCount(sheet.records().length, 'row') }}
            @if (sheet.hiddenRowCount()) {
              ({{ sheet.hiddenRowCount() | number }} of them hidden by a filter)
            }
          </span>
        }
      } @else if (showsColumns() && columns()) {
        <span class="note">Columns: {{ columns() }}</span>
      }
      @if (showsColumns() && sheet.template; as template) {
        <a class="note" [href]="template.url" [download]="template.name">Template</a>
      }
    </div>
    @if (sheet.file()) {
      @if (sheet.send; as send) {
        <ion-button size="small" [disabled]="sheet.state() !== 'idle'" (click)="sendFile(send)">{{
          sheet.submitLabel()
        }}</ion-button>
      }
      <button
        type="button"
        class="icon-button"
        aria-label="Remove the file"
        [disabled]="sending"
        (click)="sheet.clear()"
      >
        <ion-icon name="close-outline" aria-hidden="true" />
      </button>
    }
  `,
  styleUrl: './sheet-chooser.component.css',
})
export class SheetChooserComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly overlays = inject(Overlays);

  readonly upload = input.required<SheetUpload>();
  /** Set this if the page already lists the columns, so that we don't repeat them here. */
  readonly isExplained = input(false, { transform: booleanAttribute });

  protected readonly columns = computed(() => !this.isExplained() && this.upload().columns);

  protected readonly formatCount = formatCount;
  protected readonly isPhone = phoneLayout.matches;
  /**
   * Whether to show the column list and the template. Hidden on phones until the user asks for them, because the list
   * can be long.
   */
  protected readonly showsColumns = signal(!this.isPhone);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.upload().clear());
  }

  /**
   * Sends the records, then restores the focus if the upload button lost it by being disabled or removed. If that
   * button is gone, the button for choosing a file gets the focus instead.
   */
  protected async sendFile(send: () => Promise<void>) {
    await send();
    if (!(await this.overlays.hasLostFocus(this.host))) return;
    // Wait until the buttons are enabled again.
    requestAnimationFrame(() =>
      [...this.host.querySelectorAll('ion-button')].at(-1)?.shadowRoot?.querySelector('button')?.focus(),
    );
  }

  protected chooseFile(chooser: HTMLInputElement) {
    const file = chooser.files?.[0];
    // Reset the input, because browsers don't fire `change` if the user picks the same file again, e.g. after
    // correcting it.
    chooser.value = '';
    if (file) void this.upload().choose(file);
  }
}
