import { afterRenderEffect, Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { cellText, Column, EmptyCells, FieldColumn, headingOf, isField, searchableText } from '../data-grid/column';
import { NodataImageComponent } from '../nodata-image/nodata-image.component';
import { ScrollEndComponent } from '../scroll-end/scroll-end.component';
import { CardComponent } from './card.component';

/** How the records of a list look as cards. */
export interface CardOptions<T> {
  /** The field that names a record. */
  headingField: keyof T & string;
  /** What is known, line by line; without any, the columns of the list. */
  detailColumns?: readonly FieldColumn<T>[];
  /** What stands for a missing value, in place of the list's own rule. */
  emptyCells?: EmptyCells;
  /** What a tap on a card does. */
  press?: (row: T) => void;
  /** The record that something else on the page is about. */
  current?: T;
}

/** The records of a list as cards, of which more appear on scrolling. */
@Component({
  selector: 'app-card-list',
  // Cards that are no buttons are scrolled with the keys too.
  host: { '[attr.tabindex]': 'options().press ? null : 0' },
  imports: [CardComponent, IonSpinner, NodataImageComponent, ScrollEndComponent],
  template: `
    @if (loading()) {
      <p role="status"><ion-spinner name="lines-small" aria-hidden="true" /> Loading …</p>
    }
    @for (card of shown(); track $index) {
      <app-card
        [class.current]="card.row === options().current"
        [heading]="card.heading"
        [details]="card.facts"
        [press]="card.press"
      />
    } @empty {
      <app-nodata-image>{{ rows().length ? 'Nothing matches' : emptyMessage() }}</app-nodata-image>
    }
    <app-scroll-end [(count)]="count" [of]="found().length" />
  `,
  styles: `
    :host {
      display: grid;
      overflow: auto;
      flex: 1;
      grid-template-columns: repeat(auto-fill, minmax(288px, 1fr));
      align-content: start;
      gap: 8px;
      padding: 0 8px 8px;
    }

    :host:has(app-nodata-image) {
      display: flex;
    }

    /* Of a list that comes soon nothing is seen. */
    :host(.rests) app-card {
      opacity: 0.5;
      transition: opacity 0.2s 0.4s;
    }

    /* Over the cards, as over a grid. */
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
      animation: come 0.2s 0.4s backwards;
    }

    @keyframes come {
      from {
        opacity: 0;
      }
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
  /** Leaves the cards that show this text. */
  readonly search = input('');

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // What is about the card may have taken its place.
    afterRenderEffect(
      () => this.options().current && element.querySelector('.current')?.scrollIntoView({ block: 'nearest' }),
    );
  }

  /** A list that has come anew is as long as it was. */
  protected readonly count = linkedSignal<readonly T[], number>({
    source: this.rows,
    computation: (rows, before) => (rows.length && before?.source.length ? before.value : 30),
  });
  private readonly lines = computed(() => {
    const { headingField, detailColumns = this.columns().filter(isField) } = this.options();
    return [{ field: headingField, title: '' }, ...detailColumns.filter(({ field }) => field !== headingField)];
  });
  protected readonly found = computed(() => {
    const search = this.search().trim();
    if (!search) return this.rows();
    const lines = this.lines().map(column => ({ column, wanted: searchableText(column, search) }));
    return this.rows().filter(row => {
      const texts = this.textsOf(row);
      return lines.some(({ column, wanted }, i) => searchableText(column, texts[i]).includes(wanted));
    });
  });
  protected readonly shown = computed(() => {
    const { press } = this.options();
    const [, ...names] = this.lines().map(headingOf);
    return this.found()
      .slice(0, this.count())
      .map(row => {
        const [heading, ...texts] = this.textsOf(row);
        const facts = texts.map((text, i) => ({ label: names[i], text }));
        return { row, heading, facts, press: press && (() => press(row)) };
      });
  });

  private textsOf(row: T) {
    const { emptyCells = this.emptyCells() } = this.options();
    return this.lines().map(column => cellText(column, row, emptyCells));
  }
}
