import { booleanAttribute, Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { ServerResource } from '@app/services/server-resource';
import { NodataImageComponent } from '../nodata-image/nodata-image.component';

type Answer = Omit<ServerResource<unknown>, 'value'> & Partial<Pick<ServerResource<unknown>, 'value'>>;

/**
 * Stands where the answer of one or several requests is to be shown, until all are there: it says that they load, that
 * the server is silent, that there is nothing (`none`), or what to choose before anything is asked for (`prompt`). With
 * `fills` it does so in the middle of the free room.
 */
@Component({
  selector: 'app-resource-status',
  imports: [IonButton, IonSpinner, NodataImageComponent],
  template: `
    @if (failed().length) {
      <p role="alert">
        {{ failureMessage() }}
        <ion-button class="tool" fill="outline" (click)="retry()">Try again</ion-button>
      </p>
    }
    @if (word(); as word) {
      @if (fills()) {
        <app-nodata-image>{{ word }}</app-nodata-image>
      } @else {
        <p>{{ word }}</p>
      }
    } @else if (isKnown()) {
      <ng-content />
    } @else if (isLoading()) {
      <p role="status"><ion-spinner name="lines-small" aria-hidden="true" /> Loading …</p>
    }
  `,
  styles: `
    p {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      padding: 8px var(--inset, 0);
    }

    p:not([role='alert']) {
      color: var(--ink-soft);
    }

    :host(.fills) > p:only-child {
      flex: 1;
      justify-content: center;
      height: var(--free-room);
      min-height: 160px;
    }
  `,
  host: { '[class.fills]': 'fills()' },
})
export class ResourceStatusComponent {
  readonly of = input.required<Answer | readonly Answer[]>();
  /** Said in place of an empty list or record. */
  readonly emptyMessage = input('');
  readonly prompt = input('');
  readonly fills = input(false, { transform: booleanAttribute });
  readonly failureMessage = input('The server did not answer.');

  private readonly all = computed(() => [this.of()].flat() as Answer[]);
  protected readonly failed = computed(() => this.all().filter(answer => answer.failed()));
  protected readonly isLoading = computed(() => this.all().some(answer => answer.loading()));
  protected readonly isKnown = computed(() => this.all().every(answer => answer.loaded()));
  private readonly isEmpty = computed(() =>
    this.all().every(({ value }) => {
      const held = value?.();
      return held instanceof Object && !Object.keys(held).length;
    }),
  );

  /** What is said in place of the answer. */
  protected readonly word = computed(() => {
    if (this.isKnown()) return this.isEmpty() ? this.emptyMessage() : '';
    return this.isLoading() || this.failed().length ? '' : this.prompt();
  });

  protected retry() {
    this.failed().forEach(answer => answer.reload());
  }
}
