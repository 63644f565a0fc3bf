import { Component, input } from '@angular/core';
import { SheetChooserComponent } from './sheet-chooser.component';
import { SheetUpload } from './sheet-upload';
import { SheetPreviewComponent } from './sheet-preview.component';

/** Spreadsheet picker with a preview, e.g. for a form or a list's toolbar. */
@Component({
  selector: 'app-sheet-rows',
  imports: [SheetChooserComponent, SheetPreviewComponent],
  template: `
    <app-sheet-chooser [upload]="upload()" />
    @if (upload().records().length) {
      <app-sheet-preview [upload]="upload()" />
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    app-sheet-preview {
      flex: 1 0 100%;
    }

    /* Spans two grid columns to leave room for the list of spreadsheet columns, which can get long. */
    @media (min-width: 768px) {
      app-sheet-chooser {
        grid-column: span 2;
      }

      /* Aligns the button with the fields, which have labels above them. */
      :host-context(app-record-form) app-sheet-chooser {
        align-self: start;
        margin-top: 20px;
      }

      /* Popups usually lay out their content in a single column. */
      :host-context(app-popup) app-sheet-chooser {
        grid-column: auto;
        margin-top: 0;
      }
    }
  `,
})
export class SheetRowsComponent {
  readonly upload = input.required<SheetUpload>();
}
