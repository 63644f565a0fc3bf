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
        @let it = school.value();
        <section class="panel">
          @if (it.schoolName) {
            <h2>{{ it.schoolName }}</h2>
          } @else if (!(it.describe || it.contactNo || it.mailId || it.address)) {
            <h2>The school has not added any details yet.</h2>
          }
          <p>{{ it.describe }}</p>
          @if (it.contactNo) {
            <a [href]="'tel:' + it.contactNo">{{ it.contactNo }}</a>
          }
          @if (it.mailId) {
            <a [href]="'mailto:' + it.mailId">{{ it.mailId }}</a>
          }
          <address>{{ it.address }}</address>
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
