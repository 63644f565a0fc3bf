import { Component, effect, input, signal } from '@angular/core';
import { formatCount } from '@app/services/numbers';

/** What is said of a list or report that has come. */
export const rowCountMessage = ({ length }: readonly unknown[]) => `${formatCount(length, 'row')} listed`;

/** Says what has come to those who hear the screen. All others see it. */
@Component({
  selector: 'app-screen-reader-message',
  template: '{{ said() }}',
  styles: `
    :host {
      position: absolute;
      overflow: hidden;
      width: 1px;
      height: 1px;
      clip-path: inset(50%);
      white-space: nowrap;
    }
  `,
  host: { role: 'status' },
})
export class ScreenReaderMessageComponent {
  readonly text = input.required<string>();

  /** Only what comes when this stands there already is read out. */
  protected readonly said = signal('');

  constructor() {
    effect(onCleanup => {
      const text = this.text();
      // The same once more is news, too.
      this.said.set('');
      const saying = setTimeout(() => this.said.set(text), 200);
      onCleanup(() => clearTimeout(saying));
    });
  }
}
