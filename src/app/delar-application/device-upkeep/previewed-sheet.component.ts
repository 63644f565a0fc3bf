import { Component, input } from '@angular/core';
import { SheetChooserComponent } from '@app/blocks/sheet/sheet-chooser.component';
import { SheetUpload } from '@app/blocks/sheet/sheet-upload';
import { SheetPreviewComponent } from '@app/blocks/sheet/sheet-preview.component';

/** Chooses and sends a spreadsheet from a list's toolbar, with a look at how it begins. */
@Component({
  selector: 'app-previewed-sheet',
  imports: [SheetChooserComponent, SheetPreviewComponent],
  template: `
    <app-sheet-chooser [upload]="upload()" />
    @if (upload().records().length) {
      <app-sheet-preview [of]="upload()" />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    app-sheet-preview {
      flex: 1 0 100%;
    }
  `,
})
export class PreviewedSheetComponent {
  readonly upload = input.required<SheetUpload>();
}
