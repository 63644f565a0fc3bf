import { Component, inject } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';

/** The popup's result for each type of customer. */
export const customerKinds = { company: 1, endUser: 2 } as const;

/** Asks whether the vehicle is for a company or an end user. */
@Component({
  selector: 'app-confirm-popup',
  imports: [PopupComponent],
  template: `
    <app-popup size="small" heading="Who gets the vehicle?">
      <ul>
        <li><button type="button" (click)="popup.close(kinds.company)">A company</button></li>
        <li><button type="button" (click)="popup.close(kinds.endUser)">An end user</button></li>
      </ul>
    </app-popup>
  `,
  styleUrl: '../../shared/dealers/pick-list.css',
})
export class ConfirmPopupComponent {
  readonly popup = inject<Popup<1 | 2>>(Popup);

  protected readonly kinds = customerKinds;
}
