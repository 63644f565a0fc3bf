import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { GridviewCardComponent } from '@app/components/gridview-card/gridview-card.component';
import { ChosenVehicle } from '@app/services/chosen-vehicle';
import { FilterPipe } from '@app/services/filters/filter.pipe';
import { LiveFleet } from '@app/services/live-fleet';
import { phoneLayout } from '@app/services/phone/device';

/** The vehicles of one status, or all of them. */
@Component({
  selector: 'app-gridview-tab',
  imports: [FilterPipe, GridCardWebsiteComponent, GridviewCardComponent, PageComponent, ScrollEndComponent],
  template: `
    <app-page heading="Vehicles">
      <div>
        @for (vehicle of fleet.records() | status: type() : count(); track vehicle.vin) {
          @if (isPhone) {
            <app-gridview-card tabindex="0" [commonData]="vehicle" (click)="chosen.choose(vehicle)" />
          } @else {
            <app-grid-card-website tabindex="0" [commonData]="vehicle" (click)="chosen.choose(vehicle)" />
          }
        }
      </div>
      @if (count() < total()) {
        <app-scroll-end (reached)="count.set(count() + 10)" />
      }
    </app-page>
  `,
  styles: `
    div > * {
      margin-bottom: 4px;
    }
  `,
})
export class GridviewTabPage {
  protected readonly chosen = inject(ChosenVehicle);
  protected readonly fleet = inject(LiveFleet);

  /** A status, or "All". */
  readonly type = input.required<string>();

  protected readonly isPhone = phoneLayout.matches;
  protected readonly count = linkedSignal<unknown, number>({ source: this.type, computation: () => 20 });
  protected readonly total = computed(() => this.fleet.counts()[this.type() === 'All' ? 'Total' : this.type()] ?? 0);
}
