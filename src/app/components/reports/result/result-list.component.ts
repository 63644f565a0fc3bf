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
import { rowHeaderColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { Popups } from '@app/blocks/popup/popups';
import { phoneLayout } from '@app/services/phone/device';
import { ReportData, Report } from '../report';
import { RowMapComponent } from './row-map.component';
import { RowTrackPage } from './row-track.page';

/** The rows of a report: as cards on phones, else as a grid. */
@Component({
  selector: 'app-result-list',
  imports: [CardListComponent, DataGridComponent, IonButton, IonIcon, RowMapComponent],
  template: `
    @if (isPhone) {
      <app-card-list
        [rows]="answer().rows"
        [columns]="answer().columns"
        [options]="card()"
        [emptyCells]="{ text: '' }"
      />
    } @else {
      <app-data-grid
        [rows]="answer().rows"
        [columns]="answer().columns"
        [emptyCells]="{ text: '' }"
        [(current)]="current"
      />
    }
    @if (sight(); as sight) {
      <section #map>
        <app-row-map [sight]="sight" (missing)="current.set(undefined)" />
        <div>
          @if (report().track) {
            <ion-button class="tool" fill="outline" (click)="showTrackingHistory()">Track history</ion-button>
          }
          <button type="button" class="icon-button" aria-label="Close the map" (click)="current.set(undefined)">
            <ion-icon name="close-outline" aria-hidden="true" />
          </button>
        </div>
      </section>
    } @else if (hasPlaces()) {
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
  readonly answer = input.required<ReportData>();

  protected readonly isPhone = phoneLayout.matches;
  protected readonly current = linkedSignal<object | undefined>(() => (this.answer(), undefined));

  private readonly hasPlaces = computed(() => this.answer().rows.some(row => this.report().locate?.(row)));
  protected readonly sight = computed(() => {
    const row = this.current();
    return row && this.report().locate?.(row);
  });

  protected readonly card = computed((): CardOptions<object> => ({
    headingField: rowHeaderColumn(this.answer().columns)!.field,
    press: this.hasPlaces() ? row => this.current.set(row) : undefined,
    current: this.current(),
  }));

  private readonly map = viewChild<ElementRef<HTMLElement>>('map');

  constructor() {
    // Low windows have no room for it beneath the list.
    afterRenderEffect(() => this.map()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  protected showTrackingHistory() {
    void this.popups.open(RowTrackPage, { report: this.report().track!(this.current()!) });
  }
}
