import { Component, computed, inject, signal } from '@angular/core';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { Session } from '@app/services/session/session';

/** Today's alerts of the fleet, or in the parents' app of the chosen child's bus. */
@Component({
  selector: 'app-alerts-tab',
  imports: [AlertsComponent, PageComponent, PageSearchComponent],
  template: `
    <app-page [heading]="heading()" [back]="back">
      <app-page-search bar label="Plate or type of alert" [(text)]="search" />
      <app-alerts mode="all" [searchInput]="search()" (total)="count.set($event)" />
    </app-page>
  `,
})
export class AlertsTabPage {
  protected readonly back = inject(Session).visitor() === 'parent' ? '/student-dashboard' : undefined;
  protected readonly search = signal('');
  protected readonly count = signal(0);
  protected readonly heading = computed(() => `Alerts today (${this.count()})`);
}
