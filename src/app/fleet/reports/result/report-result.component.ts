import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { catchError, from, of } from 'rxjs';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { GridExporter, pdf } from '@app/blocks/grid-export';
import { latest } from '@app/services/latest';
import { Answer, Report } from '../report';
import { ResultListComponent } from './result-list.component';

/** What a report tells: as a list, or in its own way. The PDF holds every row, in the server's order. */
@Component({
  selector: 'app-report-result',
  imports: [AnswerComponent, IonButton, IonIcon, NgComponentOutlet, ResultListComponent],
  template: `
    <header>
      <h2>{{ report().title }}</h2>
      @if (report().pdf) {
        <ion-button class="tool" fill="outline" (click)="createPdf()">
          <ion-icon slot="start" name="download-outline" aria-hidden="true" /> PDF
        </ion-button>
      }
    </header>
    @if (report().view) {
      <app-answer failure="Not loaded." [of]="view">
        <ng-container [ngComponentOutlet]="view.value()" [ngComponentOutletInputs]="{ rows: answer().rows }" />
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

    app-result-list {
      flex: 1;
      min-height: 0;
    }
  `,
})
export class ReportResultComponent {
  private readonly exporter = inject(GridExporter);

  readonly report = input.required<Report>();
  readonly answer = input.required<Answer>();

  protected readonly view = latest(() => {
    const load = this.report().view;
    return load && from(load()).pipe(catchError(() => of(null)));
  }, null);

  private readonly printed = computed(() => {
    const leaves = this.report().pdf?.leaves;
    return leaves ? this.answer().rows.filter(row => !leaves(row)) : this.answer().rows;
  });

  protected createPdf() {
    const { name, columns = this.answer().columns } = this.report().pdf!;
    void this.exporter.save(this.printed(), columns, pdf(name, columns));
  }
}
