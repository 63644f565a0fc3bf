import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { NodataImageComponent } from '@app/components/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';

/** Where menu entries lead whose pages this version does not have, and mistyped addresses. */
@Component({
  selector: 'app-not-found',
  imports: [NodataImageComponent, PageComponent, RouterLink],
  template: `
    <app-page heading="Not available">
      <app-nodata-image />
      <p>This version of the app does not have this page.</p>
      <p><a routerLink="/dashboard">Back to the start page</a></p>
    </app-page>
  `,
  styles: `
    app-nodata-image {
      margin: 48px 0 24px;
    }

    p {
      margin-bottom: 8px;
      text-align: center;
    }
  `,
})
export class NotFoundPage {}
