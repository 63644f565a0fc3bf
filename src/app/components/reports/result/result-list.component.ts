import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CardListComponent, CardOptions } from '@app/blocks/card/card-list.component';
import { findRowHeaderColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { Popups } from '@app/blocks/popup/popups';
import { phoneLayout } from '@app/services/phone/device';
import { ReportData, Report } from '../report';
import { RowMapComponent } from './row-map.component';
import { RowTrackPage } from './row-track.page';

/**
 * Lists a report's rows, as cards on phones and as a grid on desktops. Selecting a row shows its location on a map, if
 * it has one.
 */
@Component({
  selector: 'app-result-list',
  imports: [CardListComponent, DataGridComponent, IonButton, IonIcon, RowMapComponent],
  template: `
    @if (isPhone) {
      <app-card-list
        [rows]="data().rows"
        [columns]="data().columns"
        [options]="cardOptions()"
        [emptyCells]="{ text: '' }"
      />
    } @else {
      <app-data-grid
        [rows]="data().rows"
        [columns]="data().columns"
        [emptyCells]="{ text: '' }"
        [(current)]="selectedRow"
      />
    }
    @if (location(); as location) {
      <section #mapSection>
        <app-row-map [location]="location" (trackMissing)="selectedRow.set(undefined)" />
        <div>
          @if (report().getTrackRange) {
            <ion-button class="tool" fill="outline" (click)="showTrackingHistory()">Track history</ion-button>
          }
          <button type="button" class="icon-button" aria-label="Close the map" (click)="selectedRow.set(undefined)">
            <ion-icon name="close-outline" aria-hidden="true" />
          </button>
        </div>
      </section>
    } @else if (hasLocations()) {
      <p>Choose a {{ isPhone ? 'card' : 'row' }} to see it on the map.</p>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }

    section {
      position: relative;
      flex: none;
      height: 45%;
      border-top: 1px solid var(--line);
    }

    section div {
      position: absolute;
      top: 52px;
      right: 8px;
      display: flex;
      gap: 8px;
    }

    .icon-button {
      border: 1px solid var(--line);
      background: var(--surface);
    }

    p {
      flex: none;
      padding: 8px 16px;
      color: var(--ink-soft);
    }
  `,
})
export class ResultListComponent {
  private readonly popups = inject(Popups);

  readonly report = input.required<Report>();
  readonly data = input.required<ReportData>();

  protected readonly isPhone = phoneLayout.matches;
  /** The selected row. If it has a location, we show it on the map. Cleared when a new result arrives. */
  protected readonly selectedRow = linkedSignal<ReportData, object | undefined>({
    source: this.data,
    computation: () => undefined,
  });

  protected readonly hasLocations = computed(() => this.data().rows.some(row => this.report().getMapLocation?.(row)));
  /** What to show on the map for the selected row. The map is hidden if this is `undefined`. */
  protected readonly location = computed(() => {
    const row = this.selectedRow();
    return row && this.report().getMapLocation?.(row);
  });

  protected readonly cardOptions = computed((): CardOptions<object> => ({
    headingField: findRowHeaderColumn(this.data().columns)!.field,
    onClick: this.hasLocations() ? row => this.selectedRow.set(row) : undefined,
    current: this.selectedRow(),
  }));

  private readonly mapSection = viewChild<ElementRef<HTMLElement>>('mapSection');

  constructor() {
    // In a short window, the map opens below the fold, so scroll it into view.
    afterRenderEffect(() => this.mapSection()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  protected showTrackingHistory() {
    void this.popups.open(RowTrackPage, { report: this.report().getTrackRange!(this.selectedRow()!) });
  }
}
