import { Component, input } from '@angular/core';
import { textOrEmpty } from '@app/services/missing-values';

/** A line of a card: a label and a text. Lines without a text are hidden. */
export interface CardDetail {
  label: string;
  text?: string;
  /** Highlights the text as a problem, such as a date that has passed. */
  isOverdue?: boolean;
  /** Shows the line even if its text is empty or only dashes. */
  showIfEmpty?: boolean;
}

/** A record as a card: its heading, projected buttons beside it, and its details. */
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
