import { Component } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';

/** A frame with the company's logo, for forms that have no page of their own. */
@Component({
  selector: 'app-generalform',
  imports: [PageComponent],
  template: `<app-page heading="General form" />`,
})
export class GeneralformPage {}
