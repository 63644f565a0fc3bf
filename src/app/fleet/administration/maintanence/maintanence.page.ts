import { Component } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';
import { MaintanenceCardComponent } from './maintanence-card.component';
import { MaintanenceTableComponent } from './maintanence-table.component';

/** Lists reminders about expiring vehicle documents and upcoming services. */
@Component({
  selector: 'app-maintanence',
  imports: [MaintanenceCardComponent, MaintanenceTableComponent],
  template: `
    @if (isPhone) {
      <app-maintanence-card />
    } @else {
      <app-maintanence-table />
    }
  `,
})
export class MaintanencePage {
  protected readonly isPhone = phoneLayout.matches;
}
