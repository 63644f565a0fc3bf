import { Component, computed, inject } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { latest } from '@app/services/latest';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { CountPanelComponent } from './count-panel.component';

/** Purchases, sales and renewals of devices, and the SIMs of each provider. */
@Component({
  selector: 'app-esim-dashboards',
  imports: [AnswerComponent, CountPanelComponent, PageComponent],
  template: `
    <app-page heading="eSIM dashboards">
      <div class="panels">
        <app-count-panel barName="Device Purchased" />
        <app-count-panel barName="Device Sales" [choices]="dealerNames()" />
        <app-count-panel barName="Device Renewal" [choices]="isMaker ? dealerNames() : []" />
        @if (providers.value().length) {
          <app-count-panel barName="SIM Purchased" [choices]="providers.value()" />
          <app-count-panel barName="Device Mapped Details" [choices]="providers.value()" />
        }
        <app-answer [of]="[dealers, providers]" />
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

  protected readonly isMaker = inject(DealerSession).isMaker;
  protected readonly dealers = latest(() => this.lists.esimDealers(), []);
  protected readonly providers = latest(() => this.lists.simProviders(), []);
  protected readonly dealerNames = computed(() =>
    this.dealers.value().length ? ['All', ...this.dealers.value()] : [],
  );
}
