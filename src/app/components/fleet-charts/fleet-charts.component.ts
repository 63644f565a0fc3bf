import { Component, inject, input, output, signal } from '@angular/core';
import { distinctUntilChanged, exhaustMap, filter, map, timer } from 'rxjs';
import type { Chart } from '@app/blocks/chart/chart';
import { ChartPanelComponent } from '@app/blocks/chart/chart-panel.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { readRecordOrEmpty, Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { ChartWithVehicles, FleetChart, fleetCharts, hasFigures, getDateRange } from './fleet-charts';

/** The chart column that the user clicked, with the vehicles it counts. */
export interface PickedVehicles {
  chart: string;
  category: string;
  count: number;
  vins: string[];
}

const fiveMinutes = 300_000;

/** Charts of fleet activity, each in its own panel. Panels projected by the host page come first. */
@Component({
  selector: 'app-fleet-charts',
  imports: [ChartPanelComponent, ScrollEndComponent],
  template: `
    <ng-content />
    @for (panel of panels.slice(0, shownCount()); track panel.title) {
      <app-chart-panel
        [class.wide]="panel.title === widePanelTitle()"
        [heading]="panel.title"
        [periods]="panel.periods"
        [load]="panel.load"
      />
    }
    <app-scroll-end [(count)]="shownCount" [total]="panels.length" [step]="3" />
  `,
  styleUrl: './fleet-charts.component.css',
})
export class FleetChartsComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Title of the panel that spans two columns (except on phones). */
  readonly widePanelTitle = input<string>();
  /** Chart options that the host page overrides, keyed by panel title. */
  readonly chartOptions = input<Record<string, Partial<Chart>>>({});
  readonly vehiclesPicked = output<PickedVehicles>();

  protected readonly panels = fleetCharts.map(chart => ({
    ...chart,
    load: (period: string) => this.pollChart(chart, period),
  }));

  /**
   * How many panels are shown so far. We add more as the user scrolls, because building them all at once would make
   * phones stutter.
   */
  protected readonly shownCount = signal(0);

  /** Loads a chart and refreshes it every five minutes, because users leave this page open all day. */
  private pollChart(chart: FleetChart, period: string) {
    return timer(0, fiveMinutes).pipe(
      exhaustMap(() => this.loadFigures(chart, period)),
      // If a refresh fails, keep showing the last chart. Only the first request may report a failure.
      filter((figures, reloadCount) => figures !== null || reloadCount === 0),
      distinctUntilChanged((previous, current) => JSON.stringify(previous) === JSON.stringify(current)),
      map(figures => {
        if (!figures) return null;
        return this.addPageOptions(chart.title, chart.buildChart(figures as never, period));
      }),
    );
  }

  /** Emits `null` if the request fails, or if the server sends an error instead of figures. */
  private loadFigures(chart: FleetChart, period: string) {
    const request = chart.buildRequest(getDateRange(period), this.session.user());
    const parseFigures = (response: unknown) => {
      const record = readRecordOrEmpty(response);
      return record && hasFigures(record) ? record : undefined;
    };
    return this.server.loadParsed(request, parseFigures, 'a record of figures');
  }

  /**
   * Applies the host page's chart options. If we know which vehicles are behind each category, clicking a category
   * emits them.
   */
  private addPageOptions(title: string, { vinsByCategory, ...defaultChart }: ChartWithVehicles): Chart {
    const chart = { ...defaultChart, ...this.chartOptions()[title] };
    if (!vinsByCategory) return chart;
    const emitVehicles = (index: number) =>
      this.vehiclesPicked.emit({
        chart: title,
        category: chart.categories[index],
        count: chart.series[0].values[index] ?? 0,
        vins: vinsByCategory[index],
      });
    return { ...chart, onCategoryClick: emitVehicles };
  }
}
