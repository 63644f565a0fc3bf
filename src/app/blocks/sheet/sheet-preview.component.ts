import { Component, computed, input } from '@angular/core';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { SheetUpload } from './sheet-upload';

const maxPreviewRows = 300;

/** Previews the first rows of a spreadsheet so that users can check whether they've chosen the right one. */
@Component({
  selector: 'app-sheet-preview',
  imports: [DataGridComponent],
  template: `<app-data-grid
    [rows]="rows()"
    [columns]="upload().fields"
    [emptyCells]="{ text: '', alsoEmpty: ['undefined'] }"
    filters="none"
    [hasScrollArrows]="false"
  />`,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      grid-column: 1 / -1;
      height: 240px;
    }
  `,
})
export class SheetPreviewComponent {
  readonly upload = input.required<SheetUpload>();

  /** The first records, followed by a row that contains only an ellipsis. */
  protected readonly rows = computed(() => {
    const { records, fields } = this.upload();
    return [...records().slice(0, maxPreviewRows), { [fields[0].field]: '...' }] as Record<string, unknown>[];
  });
}
