import { Component, input } from '@angular/core';
import { NodataImageComponent } from '../nodata-image/nodata-image.component';
import { PageComponent } from '../page/page.component';
import { SheetChooserComponent } from './sheet-chooser.component';
import { SheetPreviewComponent } from './sheet-preview.component';
import { SheetUpload } from './sheet-upload';

/**
 * Page for uploading or checking a spreadsheet, with a preview. Projected content, such as dropdowns, goes in the
 * toolbar.
 */
@Component({
  selector: 'app-sheet-page',
  imports: [NodataImageComponent, PageComponent, SheetChooserComponent, SheetPreviewComponent],
  template: `
    <app-page fills [heading]="heading()">
      <div class="tools">
        <ng-content />
        <app-sheet-chooser isExplained [upload]="upload()" />
      </div>
      @if (upload().records().length) {
        <app-sheet-preview [upload]="upload()" />
      } @else {
        <app-nodata-image>Choose a spreadsheet. Columns: {{ upload().columns }}</app-nodata-image>
      }
    </app-page>
  `,
  styles: `
    .tools {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      padding: 8px 16px;
    }

    app-sheet-preview {
      flex: 1;
      min-height: 0;
      margin: 0 16px 16px;
    }

    @media (max-width: 767px) {
      .tools {
        padding: 8px;
      }

      app-sheet-preview {
        margin: 0;
      }
    }
  `,
})
export class SheetPageComponent {
  readonly heading = input.required<string>();
  readonly upload = input.required<SheetUpload>();
}
