import { Component, input } from '@angular/core';

/** A group of settings with a heading. Its rows are `app-switch` or elements marked `row`. */
@Component({
  selector: 'app-setting-group',
  host: { class: 'panel' },
  template: `
    <header>
      <h2>{{ heading() }}</h2>
      @if (note()) {
        <p>{{ note() }}</p>
      }
    </header>
    <ng-content />
  `,
  styles: `
    :host {
      padding: 0;
      display: block;
      min-width: 0;
      margin-bottom: 16px;
      break-inside: avoid;
    }
    header {
      padding: 12px 16px;
    }
    h2 {
      font-size: var(--text);
      line-height: 20px;
    }
    p {
      color: var(--ink-soft);
      font-size: var(--text-note);
    }
  `,
})
export class SettingGroupComponent {
  readonly heading = input.required<string>();
  /** Explains what the settings affect. */
  readonly note = input('');
}
