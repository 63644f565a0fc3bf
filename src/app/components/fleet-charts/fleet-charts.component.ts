import { Component, inject, input, output, signal } from '@angular/core';
import { distinctUntilChanged, exhaustMap, filter, map, timer } from 'rxjs';
import type { Chart } from '@app/blocks/chart/chart';
import { ChartPanelComponent } from '@app/blocks/chart/chart-panel.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { readRecordOrEmpty, Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { ChartWithVehicles, FleetChart, fleetCharts, hasFigures, getDateRange } from './fleet-charts';

/** The bar or segment of a chart that the user has clicked, with the vehicles that it counts. */
export interface PickedVehicles {
  chart: string;
  category: string;
  count: number;
  vins: string[];
}

const fiveMinutes = 300_000;

/**
 * Charts of the fleet's activity, one panel each. The host page can project panels of its own, which are shown first.
 */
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
  /** Title of a panel → chart options that replace the defaults on this page. */
  readonly chartOptions = input<Record<string, Partial<Chart>>>({});
  readonly vehiclesPicked = output<PickedVehicles>();

  protected readonly panels = fleetCharts.map(chart => ({
    ...chart,
    load: (period: string) => this.pollChart(chart, period),
  }));

  /** Number of panels shown so far. Phones would stutter if all panels were built at once, so scrolling adds more. */
  protected readonly shownCount = signal(0);

  /** Loads a chart every five minutes, because the page stays open all day. */
  private pollChart(chart: FleetChart, period: string) {
    return timer(0, fiveMinutes).pipe(
      exhaustMap(() => this.loadFigures(chart, period)),
      // If a reload fails, keep the last chart. Only a failure of the first request is shown.
      filter((figures, reloadCount) => figures !== null || reloadCount === 0),
      distinctUntilChanged((previous, current) => JSON.stringify(previous) === JSON.stringify(current)),
      map(figures => {
        if (!figures) return null;
        return this.addPageOptions(chart.title, chart.buildChart(figures as never, period));
      }),
    );
  }

  /** Emits `null` if there is no response, or a refusal. */
  private loadFigures(chart: FleetChart, period: string) {
    const request = chart.buildRequest(getDateRange(period), this.session.user());
    const parseFigures = (response: unknown) => {
      const record = readRecordOrEmpty(response);
      return record && hasFigures(record) ? record : undefined;
    };
    return this.server.loadParsed(request, parseFigures, 'a record of figures');
  }

  /**
   * Adds the chart options of the host page. If the chart knows the vehicles of its categories, a click on a category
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
