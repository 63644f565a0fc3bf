import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { SideMenu } from '@app/services/side-menu';

/** Placeholder for forms that don't have a page of their own. Only shows the same logo as the side menu. */
@Component({
  selector: 'app-generalform',
  imports: [PageComponent],
  template: `
    <app-page heading="General form">
      @if (menu.logo(); as logo) {
        <img alt="The company's logo" [src]="logo" />
      }
    </app-page>
  `,
  styles: 'img { max-width: 240px; max-height: 64px }',
})
export class GeneralformPage {
  protected readonly menu = inject(SideMenu);
}
