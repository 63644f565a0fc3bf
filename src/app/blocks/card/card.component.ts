import { Component, input } from '@angular/core';
import { knownText } from '@app/services/known';

/** A line of a card. Without a text the line stays away. */
export interface Fact {
  name: string;
  text?: string;
  /** Something is wrong with it: a date has passed. */
  isOver?: boolean;
  /** It stands there even when the text is only dashes. */
  always?: boolean;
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
      @for (fact of facts(); track fact.name) {
        @if (fact.always || knownText(fact.text)) {
          <dt>{{ fact.name }}</dt>
          <dd [class.over]="fact.isOver">{{ fact.text }}</dd>
        }
      }
    </dl>
  `,
  styleUrl: './card.component.css',
})
export class CardComponent {
  readonly heading = input.required<string>();
  readonly facts = input.required<readonly Fact[]>();
  /** What a tap anywhere on the card does. */
  readonly press = input<() => void>();

  protected readonly knownText = knownText;
}
