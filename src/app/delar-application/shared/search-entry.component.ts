import { Component, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** Searches for one thing, above a list. Buttons inside stand beside its own. */
@Component({
  selector: 'app-search-entry',
  imports: [IonButton],
  template: `
    <form class="tool" (submit)="$event.preventDefault(); sent.emit(text())">
      <input
        #entry
        class="tool"
        type="search"
        required
        [attr.inputmode]="inputmode()"
        [placeholder]="label()"
        [attr.aria-label]="label()"
        [value]="text()"
        (input)="text.set(entry.value.trim())"
      />
      <ion-button class="tool" fill="outline" type="submit">Search</ion-button>
      <ng-content />
    </form>
  `,
  styles: ':host { display: contents }',
})
export class SearchEntryComponent {
  readonly label = input('IMEI');
  readonly inputmode = input<'numeric' | 'text'>('numeric');
  readonly text = model('');
  readonly sent = output<string>();
}
