import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Session } from '@app/services/session/session';

/** What a newcomer should know about the dashboard. */
@Component({
  selector: 'app-dealer-intro-slide',
  imports: [IonButton, PopupComponent],
  template: `
    <app-popup heading="Your fleet at a glance">
      @if (logo) {
        <img [src]="logo" alt="" />
      }
      <ul>
        <li>The rings at the top follow your vehicles live. Press one to see its vehicles.</li>
        <li>The charts tell of today and the days before. Each has a period of its own.</li>
        <li>Press a column that counts vehicles to open just these.</li>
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

  protected readonly logo = this.session.text('companyLogo');

  protected finish() {
    this.session.write('delarIntro', 'true');
    void this.popup.close();
  }
}
