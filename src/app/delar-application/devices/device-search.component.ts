/*
 * Lets the user enter a box number or an IMEI, and tells the parent when to search. Both values
 * are two-way models that follow the typing, without surrounding spaces. The `sent` event carries
 * no data, so the parent reads the values from the signals it has bound.
 */
import { Component, inject, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Dialogs } from '@app/services/dialogs';

/** Finds devices by their box or IMEI, above a list. Buttons inside stand beside its own. */
@Component({
  selector: 'app-device-search',
  imports: [IonButton],
  template: `
    <form class="tool" (submit)="$event.preventDefault(); search()">
      <input
        #box
        type="search"
        placeholder="Box No"
        aria-label="Box No"
        [value]="boxno()"
        (input)="boxno.set(box.value.trim())"
      />
      <input
        #imei
        type="search"
        inputmode="numeric"
        placeholder="IMEI"
        aria-label="IMEI"
        [value]="imeino()"
        (input)="imeino.set(imei.value.trim())"
      />
      <ion-button class="tool" fill="outline" type="submit">Search</ion-button>
      <ng-content />
    </form>
  `,
  styles: ':host { display: contents }',
})
export class DeviceSearchComponent {
  readonly boxno = model('');
  readonly imeino = model('');
  readonly sent = output();

  private readonly dialogs = inject(Dialogs);

  /**
   * One value is enough: box 12 with an empty IMEI emits `sent`. If both are empty, the user sees
   * a message instead.
   */
  protected search() {
    if (this.boxno() || this.imeino()) this.sent.emit();
    else void this.dialogs.showConfirm('Enter the Box No or Imei No', 'refusal');
  }
}
