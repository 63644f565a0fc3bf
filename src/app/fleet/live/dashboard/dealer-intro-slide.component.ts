import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Session } from '@app/services/session/session';

/**
 * Introduces new users to the dashboard. Clicking "Got it" also hides the button that opens this popup, until the next
 * login.
 */
@Component({
  selector: 'app-dealer-intro-slide',
  imports: [IonButton, PopupComponent],
  template: `
    <app-popup heading="Your fleet at a glance">
      @if (logo) {
        <img [src]="logo" alt="" />
      }
      <ul>
        <li>The rings at the top show your vehicles live. Press one to see its vehicles.</li>
        <li>The charts cover today and earlier days. You can choose the period for each one.</li>
        <li>Where a column counts vehicles, press it to see them.</li>
      </ul>
      <ion-button foot (click)="finish()">Got it</ion-button>
    </app-popup>
  `,
  styles: `
    img {
      align-self: center;
      max-width: 200px;
      height: 48px;
      object-fit: contain;
    }

    ul {
      display: grid;
      gap: 8px;
      padding-left: 20px;
      list-style: disc;
    }
  `,
})
export class DealerIntroSlideComponent {
  private readonly popup = inject(Popup);
  private readonly session = inject(Session);

  protected readonly logo = this.session.getText('companyLogo');

  protected finish() {
    this.session.write('delarIntro', 'true');
    void this.popup.close();
  }
}
