import { Component, inject, input, output, signal } from '@angular/core';
import { distinctUntilChanged, exhaustMap, filter, map, timer } from 'rxjs';
import type { Chart } from '@app/blocks/chart/chart';
import { ChartPanelComponent } from '@app/blocks/chart/chart-panel.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { DrawnChart, FleetChart, fleetCharts, hasFigures, rangeOf } from './fleet-charts';

/** The vehicles behind a part of a chart. */
export interface PickedVehicles {
  chart: string;
  category: string;
  count: number;
  vins: string[];
}

const fiveMinutes = 300_000;

/** What the fleet did today and before, one panel for each question. The page may project panels of its own. */
@Component({
  selector: 'app-fleet-charts',
  imports: [ChartPanelComponent, ScrollEndComponent],
  template: `
    <ng-content />
    @for (panel of panels.slice(0, begun()); track panel.title) {
      <app-chart-panel
        [class.wide]="panel.title === wide()"
        [heading]="panel.title"
        [periods]="panel.periods"
        [load]="panel.load"
      />
    }
    <app-scroll-end [(count)]="begun" [of]="panels.length" [step]="3" />
  `,
  styleUrl: './fleet-charts.component.css',
})
export class FleetChartsComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** The title of the panel that takes the room of two. */
  readonly wide = input<string>();
  /** What the page draws in its own way, by the panel's title. */
  readonly looks = input<Record<string, Partial<Chart>>>({});
  readonly picked = output<PickedVehicles>();

  protected readonly panels = fleetCharts.map(chart => ({
    ...chart,
    load: (period: string) => this.follow(chart, period),
  }));

  /** Page and panels at once would be felt on a phone, so these come by threes, and only as far as people look. */
  protected readonly begun = signal(0);

  /** The page stays open all day, so the figures are asked for again; when that fails, the last ones stay. */
  private follow(chart: FleetChart, period: string) {
    return timer(0, fiveMinutes).pipe(
      exhaustMap(() => this.ask(chart, period)),
      filter((answer, turn) => answer !== null || turn === 0),
      distinctUntilChanged((before, now) => JSON.stringify(before) === JSON.stringify(now)),
      map(answer => answer && this.finish(chart.title, chart.draw(answer as never, period))),
    );
  }

  private ask(chart: FleetChart, period: string) {
    const request = chart.request(rangeOf(period), this.session.user());
    return this.server.record(request).pipe(map(answer => (answer && hasFigures(answer) ? answer : null)));
  }

  private finish(title: string, { vehicles, ...drawn }: DrawnChart): Chart {
    const chart = { ...drawn, ...this.looks()[title] };
    if (!vehicles) return chart;
    const onCategoryClick = (index: number) =>
      this.picked.emit({
        chart: title,
        category: chart.categories[index],
        count: chart.series[0].values[index] ?? 0,
        vins: vehicles[index],
      });
    return { ...chart, onCategoryClick };
  }
}
