import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';

/** Shown to logged-in users if the URL doesn't match any page, e.g. because of a typo. */
@Component({
  selector: 'app-not-found',
  imports: [NodataImageComponent, PageComponent, RouterLink],
  template: `
    <app-page heading="Not available">
      <app-nodata-image>
        This version of the app does not have this page.
        <a routerLink="/dashboard">Back to the start page</a>
      </app-nodata-image>
    </app-page>
  `,
})
export class NotFoundPage {}
