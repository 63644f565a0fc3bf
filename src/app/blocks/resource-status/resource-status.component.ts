import { booleanAttribute, Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { ServerResource } from '@app/services/server-resource';
import { NodataImageComponent } from '../nodata-image/nodata-image.component';

type Resource = Omit<ServerResource<unknown>, 'value'> & Partial<Pick<ServerResource<unknown>, 'value'>>;

/**
 * Shows its content once all of the given resources have loaded. Until then, the user sees a loading message, an error
 * with a "Try again" button, or `prompt` if nothing has been requested yet. If the data turns out to be empty,
 * `emptyMessage` replaces the content. Set `fills` to centre these messages in the free space. If a later reload fails,
 * the error appears above the content.
 */
@Component({
  selector: 'app-resource-status',
  imports: [IonButton, IonSpinner, NodataImageComponent],
  template: `
    @if (failedResources().length) {
      <p role="alert">
        {{ failureMessage() }}
        <ion-button class="tool" fill="outline" (click)="retry()">Try again</ion-button>
      </p>
    }
    @if (message(); as message) {
      @if (fills()) {
        <app-nodata-image>{{ message }}</app-nodata-image>
      } @else {
        <p>{{ message }}</p>
      }
    } @else if (isLoaded()) {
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
  readonly resource = input.required<Resource | readonly Resource[]>();
  /** Replaces the content if the list or record is empty. By default, the content is shown anyway. */
  readonly emptyMessage = input('');
  /** Shown if nothing has been requested yet, e.g. to tell the user to choose a vehicle first. */
  readonly prompt = input('');
  readonly fills = input(false, { transform: booleanAttribute });
  readonly failureMessage = input('The server did not answer.');

  private readonly resources = computed(() => [this.resource()].flat() as Resource[]);
  protected readonly failedResources = computed(() => this.resources().filter(resource => resource.failed()));
  protected readonly isLoading = computed(() => this.resources().some(resource => resource.loading()));
  protected readonly isLoaded = computed(() => this.resources().every(resource => resource.loaded()));
  private readonly isEmpty = computed(() =>
    this.resources().every(resource => {
      const value = resource.value?.();
      return value instanceof Object && !Object.keys(value).length;
    }),
  );

  /** The text to show in place of the content, or an empty string if there is none. */
  protected readonly message = computed(() => {
    if (this.isLoaded()) return this.isEmpty() ? this.emptyMessage() : '';
    const isRequested = this.isLoading() || this.failedResources().length > 0;
    return isRequested ? '' : this.prompt();
  });

  protected retry() {
    this.failedResources().forEach(resource => resource.reload());
  }
}
