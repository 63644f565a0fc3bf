import { Component, computed, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtslivetrackComponent } from '@app/components/vtslivetrack/vtslivetrack.component';
import { ChosenChild } from '../shared/chosen-child';
import { NoBusComponent } from '../shared/no-bus.component';

/** Shows the child's bus live on a map. */
@Component({
  selector: 'app-student-livetrack',
  imports: [NoBusComponent, PageComponent, VtslivetrackComponent],
  template: `
    <app-page back="/student-dashboard" [fills]="!!vin()" [heading]="heading()">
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
  private readonly child = inject(ChosenChild);

  protected readonly vin = computed(() => this.child.bus()?.vin);
  protected readonly heading = computed(() => (this.vin() ? `Bus for ${this.child.name()}` : this.child.name()));
}
