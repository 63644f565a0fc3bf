/*
 * Renders a row of toggle buttons, one for each entry of `stageNames`, with an optional overview
 * button in front. The parent supplies the counts as a resource and shares the selection through a
 * two-way binding, so a click here changes the parent's state and the other way round. While the
 * counts aren't loaded the buttons show a dash but still work, and a failed load adds a message
 * below them.
 */
import { DecimalPipe } from '@angular/common';
import { Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerResource } from '@app/services/server-resource';
import { parseWholeNumber } from '@app/services/numbers';
import { Stage, StageCounts, stageNames } from './card-figures';

/** Shows how many cards are at each stage. Clicking a number selects the stage, so the page can list its cards. */
@Component({
  selector: 'app-stage-counts',
  imports: [ResourceStatusComponent, DecimalPipe, IonIcon],
  template: `
    <div role="group" aria-label="Cards at each stage">
      @if (overviewLabel()) {
        <button type="button" [attr.aria-pressed]="!selectedStage()" (click)="selectedStage.set(undefined)">
          <ion-icon name="calendar-outline" aria-hidden="true" />
          <span>{{ overviewLabel() }}</span>
        </button>
      }
      @for (stage of stages; track stage.key) {
        <button
          type="button"
          [attr.aria-pressed]="stage.key === selectedStage()"
          (click)="selectedStage.set(stage.key)"
        >
          <b>{{ counts().loaded() ? (parseWholeNumber(counts().value()[stage.key]) | number) : '–' }}</b>
          <span>{{ stage.name }}</span>
        </button>
      }
    </div>
    @if (counts().failed()) {
      <app-resource-status [resource]="counts()" failureMessage="The numbers could not be loaded." />
    }
  `,
  styles: `
    :host {
      min-width: 0;
      max-width: 100%;
    }

    div {
      display: flex;
      overflow-x: auto;
      gap: 8px;
      scrollbar-width: none;
    }

    button {
      display: grid;
      flex: none;
      min-width: 88px;
      padding: 6px 12px;
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--surface);
      color: var(--ink);
      font: inherit;
      text-align: start;
      cursor: pointer;
    }

    button:hover,
    button[aria-pressed='true'] {
      border-color: var(--accent);
    }

    button:focus-visible {
      outline-offset: -2px;
    }

    button[aria-pressed='true'] {
      background: var(--accent-soft);
      color: var(--accent);
    }

    b {
      font-size: var(--text-large);
      font-variant-numeric: tabular-nums;
      line-height: 24px;
    }

    ion-icon {
      height: 24px;
      font-size: 18px;
    }

    span {
      color: var(--ink-soft);
      font-size: var(--text-small);
      white-space: nowrap;
    }

    @media (min-width: 768px) {
      div {
        flex-wrap: wrap;
      }
    }
  `,
})
export class StageCountsComponent {
  /**
   * The type is partial, so a stage may be missing from the answer. The template therefore passes
   * the value through `parseWholeNumber` before formatting it.
   */
  readonly counts = input.required<ServerResource<Partial<StageCounts>>>();
  /**
   * `undefined` means that no stage is selected, which is when the overview button appears
   * pressed. Clicking the selected stage again doesn't deselect it, so without an overview button
   * the user can't return to `undefined` from here.
   */
  readonly selectedStage = model<Stage>();
  /** Label of the button that deselects the stage to show an overview. Leave it empty to hide the button. */
  readonly overviewLabel = input('');

  /**
   * The buttons follow the order of the entries in `stageNames`. The cast is needed because
   * `Object.entries` types its keys as plain strings.
   */
  protected readonly stages = Object.entries(stageNames).map(([key, name]) => ({ key: key as Stage, name }));
  /**
   * Templates can reach only members of the class, so the imported function is exposed as a field.
   */
  protected readonly parseWholeNumber = parseWholeNumber;
}
