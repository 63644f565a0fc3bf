import { Component, inject } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import type { School } from './school';

/** The school's contact details. */
@Component({
  selector: 'app-about',
  imports: [ResourceStatusComponent, PageComponent],
  template: `
    <app-page width="reading" heading="School">
      <app-resource-status [resource]="school">
        @let details = school.value();
        <section class="panel">
          @if (details.schoolName) {
            <h2>{{ details.schoolName }}</h2>
          } @else if (!(details.describe || details.contactNo || details.mailId || details.address)) {
            <h2>The school has not added any details yet.</h2>
          }
          <p>{{ details.describe }}</p>
          @if (details.contactNo) {
            <a [href]="'tel:' + details.contactNo">{{ details.contactNo }}</a>
          }
          @if (details.mailId) {
            <a [href]="'mailto:' + details.mailId">{{ details.mailId }}</a>
          }
          <address>{{ details.address }}</address>
        </section>
      </app-resource-status>
    </app-page>
  `,
  styles: `
    section {
      display: grid;
      gap: 8px;
      overflow-wrap: anywhere;
      font-size: 16px;
    }

    a {
      min-height: 44px;
      align-content: center;
      color: var(--accent);
      font-weight: 600;
    }

    address {
      font-style: normal;
      white-space: pre-line;
    }

    :empty {
      display: none;
    }
  `,
})
export class AboutPage {
  private readonly server = inject(Server);
  private readonly companyId = inject(Session).user().companyId;

  protected readonly school = serverResource<Partial<School>>(
    () => this.server.loadRecord<Partial<School>>(get('/parentapp/about', { companyId: this.companyId })),
    {},
  );
}
