import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/**
 * A group of settings with a heading. The content often consists of `app-switch` elements. Anything else needs its own
 * padding and a line at the top. With the attribute `wide`, the heading moves next to the content if there is enough
 * space.
 */
@Component({
  selector: 'app-setting-group',
  host: { class: 'panel' },
  imports: [IonIcon],
  template: `
    <section>
      <header>
        @if (icon()) {
          <ion-icon class="tinted" [name]="icon()" aria-hidden="true" />
        }
        <div>
          <h2>{{ heading() }}</h2>
          @if (note()) {
            <p>{{ note() }}</p>
          }
        </div>
      </header>
      <div class="rows"><ng-content /></div>
    </section>
  `,
  styles: `
    :host {
      padding: 0;
      display: block;
      min-width: 0;
      margin-bottom: 16px;
      break-inside: avoid;
    }

    :host([wide]) {
      container: group / inline-size;
    }

    header {
      display: flex;
      gap: 16px;
      padding: 12px 16px;
    }

    h2 {
      line-height: 20px;
    }

    p {
      margin-top: 4px;
      color: var(--ink-soft);
      font-size: var(--text-note);
    }

    @container group (min-width: 640px) {
      section {
        display: grid;
        grid-template-columns: 2fr 3fr;
      }

      /* Move the line above the first row onto the panel's border, where it isn't noticeable. */
      .rows {
        margin-top: -1px;
        border-left: 1px solid var(--line);
      }
    }
  `,
})
export class SettingGroupComponent {
  readonly heading = input.required<string>();
  /** Text below the heading. Usually explains what the settings do, but can also show a status. */
  readonly note = input('');
  readonly icon = input('');
}
