import { Component, effect, input, signal } from '@angular/core';
import { formatCount } from '@app/services/numbers';

/** Returns the message that screen readers announce when a list or report has loaded, e.g. "12 rows listed". */
export const rowCountMessage = ({ length }: readonly unknown[]) => `${formatCount(length, 'row')} listed`;

/** Announces `text` to screen reader users without showing it on the screen. */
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

  /** Starts out empty, because screen readers only announce changes to an element that already exists. */
  protected readonly announcedText = signal('');

  constructor() {
    effect(onCleanup => {
      const text = this.text();
      // Clear the text first, or screen readers might not announce the same text twice in a row.
      this.announcedText.set('');
      const timeout = setTimeout(() => this.announcedText.set(text), 200);
      onCleanup(() => clearTimeout(timeout));
    });
  }
}
