import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { Session } from '@app/services/session/session';

/** Today's alerts of the fleet, or in the parents' app of the chosen child's bus. */
@Component({
  selector: 'app-alerts-tab',
  imports: [AlertsComponent, PageComponent, PageSearchComponent],
  template: `
    <app-page [heading]="heading()" [back]="isParentApp" (left)="openChildren()">
      <app-page-search bar label="Plate or type of alert" [(text)]="search" />
      <app-alerts mode="all" [searchInput]="search()" (total)="count.set($event)" />
    </app-page>
  `,
})
export class AlertsTabPage {
  private readonly router = inject(Router);

  protected readonly isParentApp = inject(Session).visitor() === 'parent';
  protected readonly search = signal('');
  protected readonly count = signal(0);
  protected readonly heading = computed(() => `Alerts today (${this.count()})`);

  protected openChildren() {
    void this.router.navigateByUrl('/student-dashboard');
  }
}
