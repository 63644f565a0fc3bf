import { Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { FleetChartsComponent, PickedVehicles } from '@app/components/fleet-charts/fleet-charts.component';
import { LiveStateComponent } from '@app/components/live-state/live-state.component';
import { StatusTilesComponent } from '@app/components/status-tiles/status-tiles.component';
import { Dialogs } from '@app/services/dialogs';
import { ExitQuestion } from '@app/services/exit-question';
import { FleetSession } from '@app/services/session/fleet-session';
import { Session } from '@app/services/session/session';
import { DealerIntroSlideComponent } from './dealer-intro-slide.component';

/** Shows the fleet's live statuses, and charts for today and earlier days. */
@Component({
  selector: 'app-dashboard',
  imports: [FleetChartsComponent, IonButton, IonIcon, LiveStateComponent, PageComponent, StatusTilesComponent],
  template: `
    <app-page heading="Dashboard">
      <app-live-state bar />
      @if (isIntroOffered()) {
        <ion-button bar class="tool" fill="outline" aria-label="Introduction" (click)="openIntro()">
          <ion-icon name="help-outline" aria-hidden="true" />
        </ion-button>
      }
      <app-status-tiles />
      <app-fleet-charts widePanelTitle="Alert Count Summery" (vehiclesPicked)="showInGrid($event)" />
    </app-page>
  `,
  styles: `
    app-status-tiles {
      margin-bottom: var(--gap);
    }

    ion-button {
      --padding-start: 6px;
      --padding-end: 6px;
    }

    ion-button ion-icon {
      margin: 0;
    }
  `,
})
export class DashboardPage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly router = inject(Router);
  private readonly session = inject(Session);

  protected readonly isIntroOffered = computed(() => this.session.getText('delarIntro') !== 'true');

  constructor() {
    inject(FleetSession).prepareDashboard(30_000);
    inject(ExitQuestion).askOnBackButton();
  }

  protected openIntro() {
    void this.popups.open(DealerIntroSlideComponent);
  }

  protected showInGrid({ count, vins }: PickedVehicles) {
    if (!count) {
      void this.dialogs.presentToast("You don't have any vehicles.");
      return;
    }
    this.session.write('vinGridViewData', { type: 'Vin', count, data: vins });
    this.session.write('statusChanger', 'Vin');
    void this.router.navigateByUrl('/tabs/gridview/Vin');
  }
}
