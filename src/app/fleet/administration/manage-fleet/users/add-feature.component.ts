import { Component, computed, inject, input } from '@angular/core';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource } from '@app/services/server-resource';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get, post } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { featureGroups } from './feature-groups';
import { FleetUser } from './user';

/**
 * Parses the rights of a fleet manager: a list of names, or a record that contains it. Returns `undefined` for any
 * other response, so that saving the form can't overwrite the rights with wrong ones.
 */
function readFeatures(answer: unknown) {
  const features = Array.isArray(answer) ? answer : (answer as { features?: unknown } | null)?.features;
  // A new user may have no rights yet.
  if (features === null && !looksLikeError(answer)) return { features: [] };
  const areNames = Array.isArray(features) && features.every(name => typeof name === 'string');
  return areNames ? { features: features as string[] } : undefined;
}

/** Sets the rights of a fleet manager. They can't exceed those of the company's own login. */
@Component({
  selector: 'app-add-feature',
  imports: [recordParts],
  template: `
    <app-record-form popup heading="Features" [subject]="value().emailAddress" [record]="choice">
      <ul>
        @for (group of groups(); track group.heading) {
          <li>
            <label class="tick">
              <input
                type="checkbox"
                [checked]="has(group.names, 'all')"
                [indeterminate]="!has(group.names, 'all') && has(group.names, 'some')"
                (change)="give(group.names, $any($event.target).checked)"
              />
              {{ group.heading }}
            </label>
            <ul>
              @for (name of group.names; track name) {
                <li>
                  <label class="tick">
                    <input
                      type="checkbox"
                      [checked]="has([name], 'all')"
                      (change)="give([name], $any($event.target).checked)"
                    />
                    {{ group.label(name) }}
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

  readonly value = input.required<FleetUser>();

  protected readonly groups = computed(() => featureGroups(this.session.getData('mainMenu') ?? []));

  private readonly given = serverResource(
    () => this.server.loadParsed(get(provisionalPaths.userFeatures, this.user()), readFeatures),
    undefined,
  );
  protected readonly choice = recordForm({
    record: this.given,
    defaults: () => ({ features: [] as string[] }),
    request: ({ features }) => post(provisionalPaths.userFeatures, { ...this.user(), features }),
    successResponse: anySuccess('Features saved'),
    showMessageAs: 'toast',
    safeToRepeat: true,
  });
  private readonly features = computed(() => this.choice.entries.features().value());

  protected has(names: string[], how: 'all' | 'some') {
    const isGiven = (name: string) => this.features().includes(name);
    return how === 'all' ? names.every(isGiven) : names.some(isGiven);
  }

  protected give(names: string[], isGiven: boolean) {
    const others = this.features().filter(name => !names.includes(name));
    this.choice.entries.features().value.set(isGiven ? [...others, ...names] : others);
    this.choice.entries().markAsDirty();
  }

  private user() {
    const { companyId, emailAddress: userName } = this.value();
    return { companyId, userName };
  }
}
