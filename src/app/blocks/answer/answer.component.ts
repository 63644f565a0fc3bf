import { Component, input } from '@angular/core';
import { Latest } from '@app/services/latest';

/** Stands in for what a request answers, until it is there, or while the server is silent. */
@Component({
  selector: 'app-answer',
  template: `
    @if (of().loading()) {
      <p>Loading …</p>
    } @else if (of().failed()) {
      <p role="alert">The server did not answer. <button type="button" (click)="of().reload()">Try again</button></p>
    } @else {
      <ng-content />
    }
  `,
  styles: `
    p {
      color: var(--ink-soft);
    }

    button {
      padding: 4px 0;
      border: 0;
      background: none;
      color: var(--accent);
      font: inherit;
      cursor: pointer;
    }
  `,
})
export class AnswerComponent {
  readonly of = input.required<Pick<Latest<unknown>, 'loading' | 'failed' | 'reload'>>();
}
