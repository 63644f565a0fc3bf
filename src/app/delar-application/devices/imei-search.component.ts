import { Component, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** Looks a device up by its IMEI, above a list. */
@Component({
  selector: 'app-imei-search',
  imports: [IonButton],
  template: `
    <form class="tool" (submit)="$event.preventDefault(); sent.emit(imei())">
      <input
        #entry
        class="tool"
        type="search"
        inputmode="numeric"
        placeholder="IMEI"
        aria-label="IMEI"
        required
        [value]="imei()"
        (input)="imei.set(entry.value.trim())"
      />
      <ion-button class="tool" fill="outline" type="submit">Search</ion-button>
    </form>
  `,
  styles: ':host { display: contents }',
})
export class ImeiSearchComponent {
  readonly imei = model('');
  readonly sent = output<string>();
}
