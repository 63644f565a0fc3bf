import { Component, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { CountComponent } from '@app/blocks/count/count.component';

/** Leads to what is approved for the accounts and waits there, and tells how much that is. */
@Component({
  selector: 'app-pending-button',
  imports: [CountComponent, IonButton],
  template: `
    <ion-button class="tool" fill="outline" (click)="show()">
      Pending
      @if (count(); as count) {
        <app-count [of]="count" />
      }
    </ion-button>
  `,
})
export class PendingButtonComponent {
  private readonly router = inject(Router);

  /** The kind, in the servers' word for it. */
  readonly pageName = input.required<string>();
  readonly count = input.required<string>();

  protected show() {
    void this.router.navigate(['/pending-invoice'], { queryParams: { pageName: this.pageName() } });
  }
}
