import { Component, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { serverResource } from '@app/services/server-resource';
import { Observable } from 'rxjs';
import { Chart } from './chart';
import { ChartComponent } from './chart.component';

/**
 * A titled chart that asks for its data, again for every period chosen and whenever a signal that `load` reads
 * changes; or it is given the chart. Further choices are projected beside the period.
 */
@Component({
  selector: 'app-chart-panel',
  host: { class: 'panel' },
  imports: [ChartComponent, IonButton],
  template: `
    <header>
      <h2>{{ heading() }}</h2>
      <ng-content />
      @if (periods().length) {
        <select [attr.aria-label]="'Period for ' + heading()" (change)="period.set($any($event.target).value)">
          @for (each of periods(); track each) {
            <option [value]="each" [selected]="each === period()">{{ each }}</option>
          }
        </select>
      }
    </header>
    @if (answer.failed()) {
      <p role="alert">
        Could not be loaded.
        <ion-button class="tool" fill="outline" (click)="answer.reload()">Try again</ion-button>
      </p>
    } @else {
      <app-chart [label]="heading()" [chart]="chart() ?? answer.value()" [loading]="answer.loading()" />
    }
  `,
  styleUrl: './chart-panel.component.css',
})
export class ChartPanelComponent {
  readonly heading = input.required<string>();
  /** The first one is chosen at the start. */
  readonly periods = input<readonly string[]>([]);
  readonly load = input<(period: string) => Observable<Chart | null>>();
  readonly chart = input<Chart>();

  protected readonly period = linkedSignal(() => this.periods()[0] ?? '');
  protected readonly answer = serverResource<Chart | undefined>(() => this.load()?.(this.period()), undefined);
}
