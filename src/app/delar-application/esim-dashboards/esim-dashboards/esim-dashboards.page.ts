import { Component, computed, inject } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { serverResource } from '@app/services/server-resource';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { CountPanelComponent } from './count-panel.component';

/** Dashboard with charts of purchased, sold and renewed devices, and of the selected provider's SIM cards. */
@Component({
  selector: 'app-esim-dashboards',
  imports: [ResourceStatusComponent, CountPanelComponent, PageComponent],
  template: `
    <app-page heading="eSIM dashboards">
      <div class="panels">
        <app-count-panel barName="Device Purchased" />
        <app-count-panel barName="Device Sales" [choices]="dealerNames()" />
        <app-count-panel barName="Device Renewal" [choices]="isBackOffice ? dealerNames() : []" />
        @if (providers.value().length) {
          <app-count-panel barName="SIM Purchased" [choices]="providers.value()" />
          <app-count-panel barName="Device Mapped Details" [choices]="providers.value()" />
        }
        <app-resource-status [resource]="[dealers, providers]" />
      </div>
    </app-page>
  `,
  styles: `
    .panels {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(480px, 100%), 1fr));
      gap: 16px;
    }
  `,
})
export class EsimDashboardsPage {
  private readonly lists = inject(DealerLists);

  protected readonly isBackOffice = inject(DealerSession).isBackOffice;
  protected readonly dealers = serverResource(() => this.lists.loadEsimDealers(), []);
  protected readonly providers = serverResource(() => this.lists.loadSimProviders(), []);
  protected readonly dealerNames = computed(() =>
    this.dealers.value().length ? ['All', ...this.dealers.value()] : [],
  );
}
