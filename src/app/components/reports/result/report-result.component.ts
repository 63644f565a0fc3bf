import { NgComponentOutlet } from '@angular/common';
import { afterNextRender, Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { GridExporter, pdfFile } from '@app/blocks/grid-export';
import {
  ScreenReaderMessageComponent,
  rowCountMessage,
} from '@app/blocks/screen-reader-message/screen-reader-message.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { ChunkLoader } from '@app/blocks/chunk-loader';
import { serverResource } from '@app/services/server-resource';
import { phoneLayout } from '@app/services/phone/device';
import { ReportData, Report } from '../report';
import { ResultListComponent } from './result-list.component';

/**
 * Shows a report's result as a list, a table or the report's custom view. Exporting to PDF ignores any filters in the
 * table.
 */
@Component({
  selector: 'app-report-result',
  imports: [
    ResourceStatusComponent,
    DataGridComponent,
    ScreenReaderMessageComponent,
    ModeSwitchComponent,
    IonButton,
    IonIcon,
    NgComponentOutlet,
    ResultListComponent,
  ],
  template: `
    <app-screen-reader-message [text]="report().loadView ? report().title : rowCountMessage(data().rows)" />
    <header>
      <h2>{{ report().title }}</h2>
      @if (report().pdf) {
        <ion-button class="tool" fill="outline" (click)="createPdf()">
          <ion-icon slot="start" name="download-outline" aria-hidden="true" /> PDF
        </ion-button>
      }
    </header>
    @if (offersTable()) {
      <app-mode-switch label="View" [modes]="['List', 'Table']" [(mode)]="mode" />
    }
    @if (mode() === 'Table') {
      <app-data-grid [rows]="data().rows" [columns]="data().columns" [emptyCells]="{ text: '' }" />
    } @else if (report().loadView) {
      <app-resource-status failureMessage="Could not be loaded." [resource]="view">
        <ng-container
          [ngComponentOutlet]="view.value()"
          [ngComponentOutletInputs]="data().viewInputs ?? { rows: data().rows }"
        />
      </app-resource-status>
    } @else {
      <app-result-list [report]="report()" [data]="data()" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    header {
      display: flex;
      flex: none;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
      min-height: 52px;
      padding: 8px 16px;
    }

    app-resource-status {
      overflow: auto;
      flex: 1;
      min-height: 0;
      padding: 0 16px 16px;
    }

    app-mode-switch {
      align-self: flex-start;
      margin: 0 16px 12px;
    }

    app-data-grid,
    app-result-list {
      flex: 1;
      min-height: 0;
    }
  `,
})
export class ReportResultComponent {
  private readonly exporter = inject(GridExporter);
  private readonly chunkLoader = inject(ChunkLoader);

  readonly report = input.required<Report>();
  readonly data = input.required<ReportData>();

  protected readonly rowCountMessage = rowCountMessage;
  protected readonly offersTable = computed(() => {
    // On desktops, results without a custom view are already shown as a table.
    const hasOtherView = phoneLayout.matches || !!this.report().loadView;
    return this.report().offersTable && hasOtherView;
  });
  /**
   * The selected view. `List` also stands for the report's custom view. Resets to `List` whenever a new result arrives.
   */
  protected readonly mode = linkedSignal<ReportData, 'List' | 'Table'>({
    source: this.data,
    computation: () => 'List',
  });

  /** The report's custom view. `null` until it has loaded, or if the report doesn't have one. */
  protected readonly view = serverResource(() => {
    const { loadView } = this.report();
    return loadView && this.chunkLoader.loadChunk(loadView);
  }, null);

  private readonly pdfRows = computed(() => {
    const omitsRow = this.report().pdf?.omitsRow;
    const { rows } = this.data();
    return omitsRow ? rows.filter(row => !omitsRow(row)) : rows;
  });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // In a short window, the form above can take up most of the screen. If the result starts in the lower half, scroll
    // it into view.
    afterNextRender(() => {
      const isInLowerHalf = element.getBoundingClientRect().top > innerHeight / 2;
      if (isInLowerHalf) element.scrollIntoView({ block: 'nearest' });
    });
  }

  protected createPdf() {
    const { name, columns = this.data().columns } = this.report().pdf!;
    void this.exporter.export(this.pdfRows(), columns, pdfFile(name, columns));
  }
}
