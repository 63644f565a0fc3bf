import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Latest } from '@app/services/latest';

/** Says when the present settings are unknown, so that nobody takes what is shown for them. */
@Component({
  selector: 'app-load-failure',
  imports: [IonButton],
  template: `
    @if (of().failed()) {
      <p role="alert">
        The present settings could not be loaded.
        <ion-button size="small" fill="outline" (click)="of().reload()">Try again</ion-button>
      </p>
    }
  `,
  styles: `
    p {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px 16px;
      padding-bottom: 16px;
      color: var(--danger);
    }
  `,
})
export class LoadFailureComponent {
  readonly of = input.required<Latest<unknown>>();
}
