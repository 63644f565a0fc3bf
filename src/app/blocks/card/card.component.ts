import { Component, input } from '@angular/core';
import { textOrEmpty } from '@app/services/missing-values';

/** A line of a card. Without a text the line stays away. */
export interface CardDetail {
  label: string;
  text?: string;
  /** Something is wrong with it: a date has passed. */
  isOverdue?: boolean;
  /** It stands there even when the text is only dashes. */
  showIfEmpty?: boolean;
}

/** A record in a list of cards: its heading, beside it what can be done with it, and beneath it what is known. */
@Component({
  selector: 'app-card',
  host: { class: 'panel' },
  template: `
    <header>
      <h2>
        @if (press(); as press) {
          <button type="button" (click)="press()">{{ heading() }}</button>
        } @else {
          {{ heading() }}
        }
      </h2>
      <ng-content />
    </header>
    <dl>
      @for (fact of details(); track fact.label) {
        @if (fact.showIfEmpty || knownText(fact.text)) {
          <dt>{{ fact.label }}</dt>
          <dd [class.over]="fact.isOverdue">{{ fact.text }}</dd>
        }
      }
    </dl>
  `,
  styleUrl: './card.component.css',
})
export class CardComponent {
  readonly heading = input.required<string>();
  readonly details = input.required<readonly CardDetail[]>();
  /** What a tap anywhere on the card does. */
  readonly press = input<() => void>();

  protected readonly knownText = textOrEmpty;
}
