import { Component, inject } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';

/** Asks who gets a vehicle. The popup returns 1 for a company and 2 for an end user. */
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
