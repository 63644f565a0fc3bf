import { Component, computed, inject, input } from '@angular/core';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get, post } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { getFeatureLabel, groupFeatures } from './feature-groups';
import { FleetUser } from './user';

/**
 * Reads a fleet manager's rights from the response, which is either a list of names or a record with that list in
 * `features`. If `features` is `null`, the manager has no rights yet. Returns `undefined` for anything else, including
 * errors, so that saving the form can't overwrite the stored rights with wrong ones.
 */
function parseFeatures(response: unknown) {
  const features = Array.isArray(response) ? response : (response as { features?: unknown } | null)?.features;
  const hasNoFeaturesYet = features === null && !looksLikeError(response);
  if (hasNoFeaturesYet) return { features: [] };
  const isListOfNames = Array.isArray(features) && features.every(name => typeof name === 'string');
  return isListOfNames ? { features: features as string[] } : undefined;
}

/** Form for choosing what a fleet manager may do. Users can only grant rights that they have themselves. */
@Component({
  selector: 'app-add-feature',
  imports: [recordParts],
  template: `
    <app-record-form popup heading="Features" [subject]="value().emailAddress" [record]="selection">
      <ul>
        @for (group of groups(); track group.heading) {
          <li>
            <label class="tick">
              <input
                type="checkbox"
                [checked]="areAllSelected(group.features)"
                [indeterminate]="areSomeSelected(group.features) && !areAllSelected(group.features)"
                (change)="setSelected(group.features, $any($event.target).checked)"
              />
              {{ group.heading }}
            </label>
            <ul>
              @for (feature of group.features; track feature) {
                <li>
                  <label class="tick">
                    <input
                      type="checkbox"
                      [checked]="areAllSelected([feature])"
                      (change)="setSelected([feature], $any($event.target).checked)"
                    />
                    {{ getFeatureLabel(feature) }}
                  </label>
                </li>
              }
            </ul>
          </li>
        }
      </ul>
    </app-record-form>
  `,
  styles: `
    li li {
      padding-left: 24px;
    }

    ul > li > label {
      font-weight: 600;
    }

    li li > label {
      font-weight: 400;
    }
  `,
})
export class AddFeatureComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** The fleet manager whose rights are being edited. */
  readonly value = input.required<FleetUser>();

  protected readonly groups = computed(() => groupFeatures(this.session.getData('mainMenu') ?? []));
  protected readonly getFeatureLabel = getFeatureLabel;

  private readonly storedFeatures = serverResource(
    () => this.server.loadParsed(get(serverPaths.userFeatures, this.getUserKeys()), parseFeatures),
    undefined,
  );
  protected readonly selection = recordForm({
    editedRecord: this.storedFeatures,
    defaults: () => ({ features: [] as string[] }),
    request: ({ features }) => post(serverPaths.userFeatures, { ...this.getUserKeys(), features }),
    successResponse: anySuccess({ message: 'Features saved' }),
    showMessageAs: 'toast',
    isIdempotent: true,
  });
  private readonly selectedFeatures = computed(() => this.selection.entries.features().value());

  protected areAllSelected(features: string[]) {
    return features.every(feature => this.selectedFeatures().includes(feature));
  }

  protected areSomeSelected(features: string[]) {
    return features.some(feature => this.selectedFeatures().includes(feature));
  }

  protected setSelected(features: string[], isSelected: boolean) {
    const otherFeatures = this.selectedFeatures().filter(feature => !features.includes(feature));
    const newSelection = isSelected ? [...otherFeatures, ...features] : otherFeatures;
    this.selection.entries.features().value.set(newSelection);
    this.selection.entries().markAsDirty();
  }

  private getUserKeys() {
    const { companyId, emailAddress } = this.value();
    return { companyId, userName: emailAddress };
  }
}
