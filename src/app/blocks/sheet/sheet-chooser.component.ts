import { DecimalPipe } from '@angular/common';
import { booleanAttribute, Component, computed, DestroyRef, ElementRef, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { formatCount } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { Overlays } from '../overlays';
import { SheetUpload } from './sheet-upload';

/** Chooses a spreadsheet, tells what became of it, and sends it. Fits into a toolbar. The file goes with it. */
@Component({
  selector: 'app-sheet-chooser',
  imports: [DecimalPipe, IonButton, IonIcon, IonSpinner],
  template: `
    @let sheet = upload();
    @let sending = sheet.state() === 'sending';
    <input #chooser type="file" accept=".xlsx" hidden (change)="choose(chooser)" />
    <ion-button class="tool" fill="outline" [disabled]="sending" (click)="chooser.click()">
      <ion-icon slot="start" name="document-outline" aria-hidden="true" />
      {{ sheet.label }}
    </ion-button>
    @if (isPhone && !sheet.file() && (columns() || sheet.template)) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'Columns needed for “' + sheet.label + '”'"
        [attr.aria-expanded]="explains()"
        (click)="explains.set(!explains())"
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
            {{ counted(sheet.records().length, 'row') }}
            @if (sheet.hiddenRowCount()) {
              ({{ sheet.hiddenRowCount() | number }} of them hidden by a filter)
            }
          </span>
        }
      } @else if (explains() && columns()) {
        <span class="note">Columns: {{ columns() }}</span>
      }
      @if (explains() && sheet.template; as template) {
        <a class="note" [href]="template.address" [download]="template.name">Template</a>
      }
    </div>
    @if (sheet.file()) {
      @if (sheet.send; as send) {
        <ion-button size="small" [disabled]="sheet.state() !== 'idle'" (click)="use(send)">{{
          sheet.action()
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
  /** The page itself names the columns. */
  readonly isExplained = input(false, { transform: booleanAttribute });

  protected readonly columns = computed(() => !this.isExplained() && this.upload().columns);

  protected readonly counted = formatCount;
  /** Phones have room for what a file needs only when somebody wants to know. */
  protected readonly isPhone = phoneLayout.matches;
  protected readonly explains = signal(!this.isPhone);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.upload().clear());
  }

  /** Whoever works with the keyboard goes on with the next file, or the same once more. */
  protected async use(send: () => Promise<void>) {
    await send();
    if (!(await this.overlays.hasLostFocus(this.host))) return;
    // A button takes a moment until it can be used again.
    requestAnimationFrame(() =>
      [...this.host.querySelectorAll('ion-button')].at(-1)?.shadowRoot?.querySelector('button')?.focus(),
    );
  }

  protected choose(chooser: HTMLInputElement) {
    const file = chooser.files?.[0];
    // The same file, corrected meanwhile, can be chosen again.
    chooser.value = '';
    if (file) void this.upload().choose(file);
  }
}
