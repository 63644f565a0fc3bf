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

/** What a report tells: as a list, or in its own way. The PDF holds every row, in the server's order. */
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
    <app-screen-reader-message [text]="report().loadView ? report().title : rowsListed(answer().rows)" />
    <header>
      <h2>{{ report().title }}</h2>
      @if (report().pdf) {
        <ion-button class="tool" fill="outline" (click)="createPdf()">
          <ion-icon slot="start" name="download-outline" aria-hidden="true" /> PDF
        </ion-button>
      }
    </header>
    @if (hasTable()) {
      <app-mode-switch label="View" [modes]="['List', 'Table']" [(mode)]="mode" />
    }
    @if (mode() === 'Table') {
      <app-data-grid [rows]="answer().rows" [columns]="answer().columns" [emptyCells]="{ text: '' }" />
    } @else if (report().loadView) {
      <app-resource-status failureMessage="Could not be loaded." [of]="view">
        <ng-container
          [ngComponentOutlet]="view.value()"
          [ngComponentOutletInputs]="answer().viewInputs ?? { rows: answer().rows }"
        />
      </app-resource-status>
    } @else {
      <app-result-list [report]="report()" [answer]="answer()" />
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
  readonly answer = input.required<ReportData>();

  protected readonly rowsListed = rowCountMessage;
  /** Other lists are a table already, except on phones. */
  protected readonly hasTable = computed(() => this.report().offersTable && (phoneLayout.matches || !!this.report().loadView));
  protected readonly mode = linkedSignal<'List' | 'Table'>(() => (this.answer(), 'List'));

  protected readonly view = serverResource(() => {
    const load = this.report().loadView;
    return load && this.chunkLoader.load(load);
  }, null);

  private readonly printed = computed(() => {
    const leaves = this.report().pdf?.omitsRow;
    return leaves ? this.answer().rows.filter(row => !leaves(row)) : this.answer().rows;
  });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The fields that asked for it may fill a low window. Where they leave enough of it to read, they stay in sight.
    afterNextRender(() => {
      if (element.getBoundingClientRect().top > innerHeight / 2) element.scrollIntoView({ block: 'nearest' });
    });
  }

  protected createPdf() {
    const { name, columns = this.answer().columns } = this.report().pdf!;
    void this.exporter.save(this.printed(), columns, pdfFile(name, columns));
  }
}
