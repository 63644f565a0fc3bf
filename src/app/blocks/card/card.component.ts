import { Component, input } from '@angular/core';
import { textOrEmpty } from '@app/services/missing-values';

/** A labelled line on a card. Hidden if the text is missing, unless `showIfEmpty` is set. */
export interface CardDetail {
  label: string;
  text?: string;
  /** Highlights the text as a problem, e.g. because a warranty has expired. */
  isOverdue?: boolean;
  /** Shows the line even if its text is missing or just a placeholder such as "---". */
  showIfEmpty?: boolean;
}

/** Shows a record as a card with a heading and details. Projected buttons appear next to the heading. */
@Component({
  selector: 'app-card',
  host: { class: 'panel' },
  template: `
    <header>
      <h2>
        @if (onClick(); as onClick) {
          <button type="button" (click)="onClick()">{{ heading() }}</button>
        } @else {
          {{ heading() }}
        }
      </h2>
      <ng-content />
    </header>
    <dl>
      @for (detail of details(); track detail.label) {
        @if (detail.showIfEmpty || textOrEmpty(detail.text)) {
          <dt>{{ detail.label }}</dt>
          <dd [class.over]="detail.isOverdue">{{ detail.text }}</dd>
        }
      }
    </dl>
  `,
  styleUrl: './card.component.css',
})
export class CardComponent {
  readonly heading = input.required<string>();
  readonly details = input.required<readonly CardDetail[]>();
  /** Runs when the user taps anywhere on the card. */
  readonly onClick = input<() => void>();

  protected readonly textOrEmpty = textOrEmpty;
}
