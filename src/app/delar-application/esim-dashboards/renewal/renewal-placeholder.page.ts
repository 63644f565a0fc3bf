/*
 * Shows the sample renewal table under a page bar whose Add button opens the form for adding a
 * renewal in a popup.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { AddrenewalComponent } from '../addrenewal/addrenewal.component';
import { RenewalTableComponent } from '../renewal-table/renewal-table.component';

/** Placeholder for a future renewal list. There's no menu entry for this page. */
@Component({
  selector: 'app-renewal',
  imports: [IonButton, PageComponent, RenewalTableComponent],
  template: `
    <app-page fills heading="Renewal">
      <ion-button bar class="tool" (click)="openForm()">Add</ion-button>
      <app-renewal-table />
    </app-page>
  `,
})
export class RenewalPlaceholderPage {
  private readonly popups = inject(Popups);

  /**
   * The result of opening the popup is discarded, so nothing on this page reacts to what happens
   * in the form.
   */
  protected openForm() {
    void this.popups.open(AddrenewalComponent);
  }
}
