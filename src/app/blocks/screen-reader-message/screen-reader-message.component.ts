import { Component, effect, input, signal } from '@angular/core';
import { formatCount } from '@app/services/numbers';

/** Returns the message for a list or report that has loaded. */
export const rowCountMessage = ({ length }: readonly unknown[]) => `${formatCount(length, 'row')} listed`;

/** Announces a text to users of screen readers. It is invisible. */
@Component({
  selector: 'app-screen-reader-message',
  template: '{{ announcedText() }}',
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

  /** Empty at first, because screen readers only announce changes of an existing element. */
  protected readonly announcedText = signal('');

  constructor() {
    effect(onCleanup => {
      const text = this.text();
      // Clear the text first, so that screen readers announce an identical text again.
      this.announcedText.set('');
      const timeout = setTimeout(() => this.announcedText.set(text), 200);
      onCleanup(() => clearTimeout(timeout));
    });
  }
}
