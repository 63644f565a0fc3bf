import { Component, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { CountComponent } from '@app/blocks/count/count.component';

/** Links to the pending invoices of one kind, or to the provider's pending bills, and shows how many there are. */
@Component({
  selector: 'app-pending-button',
  imports: [CountComponent, IonButton],
  template: `
    <ion-button class="tool" fill="outline" (click)="openPendingInvoices()">
      Pending
      @if (count(); as count) {
        <app-count [value]="count" />
      }
    </ion-button>
  `,
})
export class PendingButtonComponent {
  private readonly router = inject(Router);

  /** The server's name for the kind of invoice, or `Sensorise` for the provider's bills. */
  readonly pageName = input.required<string>();
  readonly count = input.required<string>();

  protected openPendingInvoices() {
    void this.router.navigate(['/pending-invoice'], { queryParams: { pageName: this.pageName() } });
  }
}
