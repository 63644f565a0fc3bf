import { Component, DestroyRef, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { LiveStateComponent } from '@app/components/live-state/live-state.component';
import { ExitQuestion } from '@app/services/exit-question';
import { LiveFleet } from '@app/services/live/live-fleet';
import { FleetSession } from '@app/services/session/fleet-session';
import { onBackButton } from '@app/services/phone/back-button';
import { isPhoneLayout } from '@app/services/phone/device';
import { GridFilterPage } from './grid-filter/grid-filter.page';
import { GridRefresh } from './grid-refresh';
import { restoreListOnBackNavigation } from './restore-list';
import { storeVehiclesOnLeave } from './store-vehicles';
import { sortKeys } from './sort-keys';
import { ExpiryNotice } from './subscription-alert/expiry-notice';
import { VehicleActions } from './vehicle-actions';
import { VehicleList } from './vehicle-list';
import { VtsgridComponent } from './vtsgrid/vtsgrid.component';

/** Live list of the fleet's vehicles. Users can search, sort and filter it. */
@Component({
  selector: 'app-gridview-tab',
  imports: [IonButton, IonIcon, LiveStateComponent, PageComponent, PageSearchComponent, VtsgridComponent],
  providers: [GridRefresh, VehicleList],
  templateUrl: './gridview-tab.page.html',
  styleUrl: './gridview-tab.page.css',
})
export class GridviewTabPage {
  private readonly popups = inject(Popups);
  protected readonly actions = inject(VehicleActions);
  protected readonly fleet = inject(LiveFleet);
  protected readonly list = inject(VehicleList);
  protected readonly gridRefresh = inject(GridRefresh);

  /** Which vehicles to list: a status, "All", or "Vin" for those in the chart column that the user clicked. */
  readonly type = input.required<string>();

  protected readonly isPhone = isPhoneLayout;
  protected readonly sortOptions = Object.entries(sortKeys).map(([key, { label }]) => ({ key, label }));

  constructor() {
    storeVehiclesOnLeave(this.list);
    inject(FleetSession).checkSocket();
    const exitQuestion = inject(ExitQuestion);
    onBackButton(() => {
      // If the page was opened for a status or a chart column, the user came from another page, so go back there.
      if (this.type() === 'All') void exitQuestion.ask();
      else history.back();
    });
    const destroyRef = inject(DestroyRef);
    void inject(ExpiryNotice).showNoticeIfDue(() => !destroyRef.destroyed);
    restoreListOnBackNavigation(this.list, this.type);
  }

  protected async openFilter() {
    await this.popups.open(GridFilterPage);
    this.list.applyFilter();
  }
}
