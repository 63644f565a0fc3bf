import { Component, computed, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtslivetrackComponent } from '@app/components/vtslivetrack/vtslivetrack.component';
import { SelectedChild } from '../shared/selected-child';
import { NoBusComponent } from '../shared/no-bus.component';

/** Shows the child's bus live on a map. */
@Component({
  selector: 'app-student-livetrack',
  imports: [NoBusComponent, PageComponent, VtslivetrackComponent],
  template: `
    <app-page back="/student-dashboard" [fills]="!!vin()" [heading]="heading()">
      <!-- Tracking by VIN recreates the map if the child gets a different bus. -->
      @for (vin of [vin()]; track vin) {
        @if (vin) {
          <app-vtslivetrack />
        } @else {
          <app-no-bus />
        }
      }
    </app-page>
  `,
  styles: 'app-vtslivetrack { flex: 1; min-height: 0 }',
})
export class StudentLivetrackPage {
  private readonly selectedChild = inject(SelectedChild);

  protected readonly vin = computed(() => this.selectedChild.bus()?.vin);
  protected readonly heading = computed(() => {
    const childName = this.selectedChild.name();
    return this.vin() ? `Bus for ${childName}` : childName;
  });
}
