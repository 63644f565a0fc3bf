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

/** How the records of a list are shown as cards. */
export interface CardOptions<T> {
  headingField: keyof T & string;
  /** The lines beneath the heading. By default, all columns of the list. */
  detailColumns?: readonly FieldColumn<T>[];
  /** Text for missing values. By default that of the list. */
  emptyCells?: EmptyCells;
  /** Runs when the user taps a card. */
  onClick?: (row: T) => void;
  /** The record that is selected elsewhere on the page. Its card is highlighted and scrolled into view. */
  current?: T;
}

/** Number of cards that are drawn at first. More are added when the user scrolls down. */
const initialCount = 30;

/** Shows the records of a list as cards, and adds more when the user scrolls down. */
@Component({
  selector: 'app-card-list',
  imports: [CardComponent, IonSpinner, NodataImageComponent, ScrollArrowsComponent, ScrollEndComponent],
  template: `
    @if (loading()) {
      <p role="status"><ion-spinner name="lines-small" aria-hidden="true" /> Loading …</p>
    }
    <!-- Focusable if the cards are not, so that the list can be scrolled with the keyboard. -->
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

    /* Browsers skip cards that are scrolled out of view. */
    app-card {
      content-visibility: auto;
      contain-intrinsic-size: auto 170px;
    }

    .cards:has(app-nodata-image) {
      display: flex;
      height: 100%;
    }

    /* Waits 0.4 seconds, so that short reloads don't flicker. */
    :host(.rests) app-card {
      opacity: 0.5;
      transition: opacity 0.2s 0.4s;
    }

    /* The loading message lies over the cards, as in a grid. */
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

  /** Number of cards that are drawn. A reload keeps it, so that the scroll position stays. */
  protected readonly shownCount = linkedSignal<readonly T[], number>({
    source: this.rows,
    computation: (rows, previous) => {
      const isReload = rows.length > 0 && !!previous?.source.length;
      return isReload ? previous.value : initialCount;
    },
  });
  /** The column with the heading, then those with the details. */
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
