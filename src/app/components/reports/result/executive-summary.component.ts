import { Component, computed, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { GridExporter, printout, excelFile } from '@app/blocks/grid-export';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary';
import { ExecutiveSummaryCardComponent } from '@app/components/executive-summary-card/executive-summary-card.component';
import { SummaryRow, summaryColumns, toSummaryRow } from './summary-table';

/**
 * Shows the executive summary report as cards (one per vehicle) or as a table. Only the table has buttons for printing
 * and exporting to Excel.
 */
@Component({
  selector: 'app-executive-summary',
  imports: [
    DataGridComponent,
    ExecutiveSummaryCardComponent,
    IonButton,
    IonIcon,
    ModeSwitchComponent,
    ScrollEndComponent,
  ],
  template: `
    <header>
      <app-mode-switch label="View" [modes]="['Cards', 'Table']" [(mode)]="view" />
      @if (view() === 'Cards') {
        <input #field type="search" placeholder="Search" aria-label="Search" (input)="searchText.set(field.value)" />
      } @else {
        <ion-button class="tool" fill="outline" (click)="exportData('excel')">
          <ion-icon slot="start" name="download-outline" aria-hidden="true" />Excel
        </ion-button>
        <ion-button class="tool" fill="outline" (click)="exportData('print')">
          <ion-icon slot="start" name="print-outline" aria-hidden="true" />Print
        </ion-button>
      }
    </header>
    @if (view() === 'Cards') {
      <div class="cards">
        @for (row of matchingRows().slice(0, shownCount()); track row) {
          <app-executive-summary-card [commonData]="row" />
        } @empty {
          <p>No vehicle matches</p>
        }
      </div>
      <app-scroll-end [(count)]="shownCount" [total]="matchingRows().length" />
    } @else {
      <app-data-grid [rows]="tableRows()" [columns]="columns" [emptyCells]="emptyCells" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 100%;
    }

    :host:has(app-data-grid) {
      height: 100%;
    }

    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      margin-bottom: 12px;
    }

    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(320px, 100%), 1fr));
      gap: 8px;
    }
  `,
})
export class ExecutiveSummaryComponent {
  private readonly exporter = inject(GridExporter);

  readonly rows = input.required<readonly ExecutiveSummary[]>();

  protected readonly view = signal<'Cards' | 'Table'>('Cards');
  protected readonly searchText = signal('');
  protected readonly matchingRows = computed(() => {
    const text = this.searchText().trim().toLowerCase();
    return this.rows().filter(({ plateNo, operatorName, groupName }) =>
      [plateNo, operatorName, groupName].join(' ').toLowerCase().includes(text),
    );
  });
  /** Number of cards rendered so far. A new search resets it to 30. */
  protected readonly shownCount = linkedSignal({ source: this.matchingRows, computation: () => 30 });

  protected readonly columns = summaryColumns;
  protected readonly emptyCells = { text: '' };
  protected readonly tableRows = computed(() => this.rows().map(toSummaryRow));
  private readonly grid = viewChild.required<DataGridComponent<SummaryRow>>(DataGridComponent);

  protected exportData(format: 'print' | 'excel') {
    const title = 'Executive summary report';
    const file = format === 'print' ? printout(title) : excelFile(title, summaryColumns);
    void this.exporter.export<SummaryRow>(this.grid().displayedRows(), summaryColumns, file, this.emptyCells);
  }
}
