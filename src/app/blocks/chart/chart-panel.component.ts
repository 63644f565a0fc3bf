import { Component, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { serverResource } from '@app/services/server-resource';
import { Observable } from 'rxjs';
import { Chart } from './chart';
import { ChartComponent } from './chart.component';

/**
 * A chart with a heading. Pass in either a `chart` or a function to `load` one. The chart reloads when the user picks
 * another period, or when a signal that `load` reads changes. Projected elements, such as further filters, appear next
 * to the period.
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
          @for (option of periods(); track option) {
            <option [value]="option" [selected]="option === period()">{{ option }}</option>
          }
        </select>
      }
    </header>
    @if (resource.failed()) {
      <p role="alert">
        Could not be loaded.
        <ion-button class="tool" fill="outline" (click)="resource.reload()">Try again</ion-button>
      </p>
    } @else {
      <app-chart [label]="heading()" [chart]="chart() ?? resource.value()" [loading]="resource.loading()" />
    }
  `,
  styleUrl: './chart-panel.component.css',
})
export class ChartPanelComponent {
  readonly heading = input.required<string>();
  /** Periods that the user can choose from, e.g. "Yesterday". The first one is preselected. */
  readonly periods = input<readonly string[]>([]);
  readonly load = input<(period: string) => Observable<Chart | null>>();
  readonly chart = input<Chart>();

  protected readonly period = linkedSignal(() => this.periods()[0] ?? '');
  protected readonly resource = serverResource<Chart | undefined>(() => this.load()?.(this.period()), undefined);
}
