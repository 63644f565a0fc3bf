import { Component, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';

/**
 * Preview of a form for adding renewals. "Submit" doesn't do anything yet, because there's no server that accepts the
 * data.
 */
@Component({
  selector: 'app-addrenewal',
  imports: [ChoiceFieldComponent, IonButton, PopupComponent],
  template: `
    <app-popup size="small" heading="Add renewal">
      <app-choice-field label="Proof document" [choices]="documentTypes" [(value)]="documentType" />
      <ion-button foot>Submit</ion-button>
    </app-popup>
  `,
})
export class AddrenewalComponent {
  protected readonly documentTypes = ['pan card'];
  protected readonly documentType = signal<string | undefined>('');
}
