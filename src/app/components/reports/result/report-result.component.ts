import { NgComponentOutlet } from '@angular/common';
import { afterNextRender, Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { GridExporter, pdf } from '@app/blocks/grid-export';
import { HeardComponent, rowsListed } from '@app/blocks/heard/heard.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Parts } from '@app/blocks/parts';
import { latest } from '@app/services/latest';
import { phoneLayout } from '@app/services/phone/device';
import { Answer, Report } from '../report';
import { ResultListComponent } from './result-list.component';

/** What a report tells: as a list, or in its own way. The PDF holds every row, in the server's order. */
@Component({
  selector: 'app-report-result',
  imports: [
    AnswerComponent,
    DataGridComponent,
    HeardComponent,
    ModeSwitchComponent,
    IonButton,
    IonIcon,
    NgComponentOutlet,
    ResultListComponent,
  ],
  template: `
    <app-heard [text]="report().view ? report().title : rowsListed(answer().rows)" />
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
      <app-data-grid [rows]="answer().rows" [columns]="answer().columns" [empty]="{ text: '' }" />
    } @else if (report().view) {
      <app-answer failure="Could not be loaded." [of]="view">
        <ng-container
          [ngComponentOutlet]="view.value()"
          [ngComponentOutletInputs]="answer().inputs ?? { rows: answer().rows }"
        />
      </app-answer>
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

    app-answer {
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
  private readonly parts = inject(Parts);

  readonly report = input.required<Report>();
  readonly answer = input.required<Answer>();

  protected readonly rowsListed = rowsListed;
  /** Other lists are a table already, except on phones. */
  protected readonly hasTable = computed(() => this.report().hasTable && (phoneLayout.matches || !!this.report().view));
  protected readonly mode = linkedSignal<'List' | 'Table'>(() => (this.answer(), 'List'));

  protected readonly view = latest(() => {
    const load = this.report().view;
    return load && this.parts.load(load);
  }, null);

  private readonly printed = computed(() => {
    const leaves = this.report().pdf?.leaves;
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
    void this.exporter.save(this.printed(), columns, pdf(name, columns));
  }
}
