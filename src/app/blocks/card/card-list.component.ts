import { afterRenderEffect, Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import {
  getCellText,
  Column,
  EmptyCells,
  FieldColumn,
  getHeading,
  isFieldColumn,
  toSearchableText,
} from '../data-grid/column';
import { NodataImageComponent } from '../nodata-image/nodata-image.component';
import { Popup } from '../popup/popup';
import { ScrollArrowsComponent } from '../scroll-arrows/scroll-arrows.component';
import { ScrollEndComponent } from '../scroll-end/scroll-end.component';
import { CardComponent } from './card.component';

/** Controls how a list's records are displayed as cards. */
export interface CardOptions<T> {
  headingField: keyof T & string;
  /** Lines below the heading. Defaults to the list's columns, except for those with buttons. */
  detailColumns?: readonly FieldColumn<T>[];
  /** How to show missing values. Defaults to the list's own setting. */
  emptyCells?: EmptyCells;
  /** Runs when the user taps a card. */
  onClick?: (row: T) => void;
  /** The selected record. Its card is highlighted and scrolled into view. */
  current?: T;
}

/** Number of cards to render initially. Scrolling down adds more. */
const initialCount = 30;

/** Shows a list's records as cards, rendering more of them as the user scrolls down. */
@Component({
  selector: 'app-card-list',
  imports: [CardComponent, IonSpinner, NodataImageComponent, ScrollArrowsComponent, ScrollEndComponent],
  template: `
    @if (loading()) {
      <p role="status"><ion-spinner name="lines-small" aria-hidden="true" /> Loading …</p>
    }
    <!-- If the cards aren't focusable, make the list itself focusable, so that keyboard users can scroll it. -->
    <div #scroller class="scroller" [attr.tabindex]="options().onClick ? null : 0">
      <div class="cards">
        @for (card of shownCards(); track $index) {
          <app-card
            [class.current]="card.row === options().current"
            [heading]="card.heading"
            [details]="card.details"
            [onClick]="card.onClick"
          />
        } @empty {
          <app-nodata-image>{{ rows().length ? 'Nothing matches' : emptyMessage() }}</app-nodata-image>
        }
        <app-scroll-end canDrawAll [(count)]="shownCount" [total]="matchingRows().length" />
      </div>
    </div>
    @if (!isInPopup) {
      <app-scroll-arrows [scroller]="scroller" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-height: 0;
    }

    .scroller {
      overflow: auto;
      flex: 1;
    }

    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(288px, 1fr));
      align-content: start;
      gap: 8px;
      padding: 0 8px 8px;
    }

    /* Lets the browser skip rendering cards that are off screen. */
    app-card {
      content-visibility: auto;
      contain-intrinsic-size: auto 170px;
    }

    .cards:has(app-nodata-image) {
      display: flex;
      height: 100%;
    }

    /*
     * Dims the cards while the list is stale, because they can't be opened then. The 0.4-second delay avoids flicker
     * during quick reloads.
     */
    :host(.rests) app-card {
      opacity: 0.5;
      transition: opacity 0.2s 0.4s;
    }

    /* Floats the loading message above the cards, as in the data grid. */
    p {
      position: fixed;
      z-index: 1;
      top: 50%;
      left: 50%;
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 0;
      padding: 8px 12px;
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--surface);
      translate: -50% -50%;
      animation: fade-in 0.2s 0.4s backwards;
    }
  `,
})
export class CardListComponent<T extends object> {
  readonly rows = input.required<readonly T[]>();
  readonly options = input.required<CardOptions<T>>();
  readonly columns = input.required<readonly Column<T>[]>();
  readonly emptyCells = input.required<EmptyCells>();
  readonly emptyMessage = input('No rows');
  readonly loading = input(false);
  /** Shows only the cards that contain this text. */
  readonly search = input('');

  protected readonly isInPopup = !!inject(Popup, { optional: true });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const hasCurrentCard = !!this.options().current;
      if (hasCurrentCard) element.querySelector('.current')?.scrollIntoView({ block: 'nearest' });
    });
  }

  /** Number of cards rendered so far. Reloads don't reset it, so that the list keeps its scroll position. */
  protected readonly shownCount = linkedSignal<readonly T[], number>({
    source: this.rows,
    computation: (rows, previous) => {
      const isReload = rows.length > 0 && !!previous?.source.length;
      return isReload ? previous.value : initialCount;
    },
  });
  /** The heading's column, followed by the columns for the details. */
  private readonly cardColumns = computed(() => {
    const { headingField, detailColumns = this.columns().filter(isFieldColumn) } = this.options();
    return [{ field: headingField, title: '' }, ...detailColumns.filter(({ field }) => field !== headingField)];
  });
  protected readonly matchingRows = computed(() => {
    const search = this.search().trim();
    if (!search) return this.rows();
    const columns = this.cardColumns();
    const searchTexts = columns.map(column => toSearchableText(column, search));
    return this.rows().filter(row =>
      this.getTexts(row).some((text, i) => toSearchableText(columns[i], text).includes(searchTexts[i])),
    );
  });
  protected readonly shownCards = computed(() => {
    const { onClick } = this.options();
    const [, ...labels] = this.cardColumns().map(getHeading);
    const shownRows = this.matchingRows().slice(0, this.shownCount());
    return shownRows.map(row => {
      const [heading, ...texts] = this.getTexts(row);
      const details = texts.map((text, i) => ({ label: labels[i], text }));
      return { row, heading, details, onClick: onClick && (() => onClick(row)) };
    });
  });

  /** Returns the texts of a card: first the heading, then the details. */
  private getTexts(row: T) {
    const { emptyCells = this.emptyCells() } = this.options();
    return this.cardColumns().map(column => getCellText(column, row, emptyCells));
  }
}
