import { Component, inject } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';

/** Asks what kind of customer gets a vehicle: 1 is a company, 2 a single person. */
@Component({
  selector: 'app-confirm-popup',
  imports: [PopupComponent],
  template: `
    <app-popup size="small" heading="Who gets the vehicle?">
      <ul>
        <li><button type="button" (click)="popup.close(1)">A company</button></li>
        <li><button type="button" (click)="popup.close(2)">An end user</button></li>
      </ul>
    </app-popup>
  `,
  styleUrl: '../../shared/dealers/pick-list.css',
})
export class ConfirmPopupComponent {
  readonly popup = inject<Popup<1 | 2>>(Popup);
}
