import { Component, input } from '@angular/core';
import { SheetChooserComponent } from './sheet-chooser.component';
import { SheetUpload } from './sheet-upload';
import { SheetPreviewComponent } from './sheet-preview.component';

/** Chooses a spreadsheet, in a form or a list's toolbar, and shows how it begins. */
@Component({
  selector: 'app-sheet-rows',
  imports: [SheetChooserComponent, SheetPreviewComponent],
  template: `
    <app-sheet-chooser [upload]="of()" />
    @if (of().records().length) {
      <app-sheet-preview [of]="of()" />
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    app-sheet-preview {
      flex: 1 0 100%;
    }

    /* The names of many columns would make a narrow tower. */
    @media (min-width: 768px) {
      app-sheet-chooser {
        grid-column: span 2;
      }

      /* In line with the fields, above which stand labels. */
      :host-context(app-record-form) app-sheet-chooser {
        align-self: start;
        margin-top: 20px;
      }

      /* Popups have one column only. */
      :host-context(app-popup) app-sheet-chooser {
        grid-column: auto;
        margin-top: 0;
      }
    }
  `,
})
export class SheetRowsComponent {
  readonly of = input.required<SheetUpload>();
}
