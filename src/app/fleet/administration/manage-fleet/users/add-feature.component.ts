import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { featureGroups } from './feature-groups';
import { FleetUser } from './user';

/** What a fleet manager may open and do: all or some of what the company's own login may. */
@Component({
  selector: 'app-add-feature',
  imports: [AnswerComponent, formParts, IonButton, PopupComponent],
  template: `
    <app-popup [heading]="'Features of ' + value().emailAddress">
      <app-answer [of]="given">
        <form id="features" [formRoot]="choice">
          <ul>
            @for (group of groups(); track group.heading) {
              <li>
                <label>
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
                      <label>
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
        </form>
      </app-answer>
      <ion-button foot type="submit" form="features" [disabled]="!given.known() || choice().submitting()">
        Save
      </ion-button>
    </app-popup>
  `,
  styles: `
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }

    li li {
      padding-left: 24px;
    }

    label {
      display: flex;
      align-items: center;
      gap: 8px;
      min-height: 32px;
      cursor: pointer;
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
  private readonly answers = inject(Answers);
  readonly popup = inject<Popup>(Popup);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  readonly value = input.required<FleetUser>();

  protected readonly given = latest(() => this.server.words(get(openPaths.userFeatures, this.user())), []);
  protected readonly groups = computed(() => featureGroups(this.session.data('mainMenu') ?? []));

  private readonly draft = linkedSignal(() => ({ features: this.given.value() }));
  protected readonly choice = form(this.draft, { submission: { action: () => this.save() } });

  protected has(names: string[], how: 'all' | 'some') {
    const isGiven = (name: string) => this.draft().features.includes(name);
    return how === 'all' ? names.every(isGiven) : names.some(isGiven);
  }

  protected give(names: string[], isGiven: boolean) {
    const others = this.draft().features.filter(name => !names.includes(name));
    this.draft.set({ features: isGiven ? [...others, ...names] : others });
    this.choice().markAsDirty();
  }

  private async save() {
    const record = { ...this.user(), features: this.draft().features };
    const isSaved = await this.answers.tell(post(openPaths.userFeatures, record), {
      accepted: { success: 'Features saved' },
      by: 'toast',
    });
    if (isSaved) await this.popup.close();
  }

  private user() {
    const { companyId, emailAddress: userName } = this.value();
    return { companyId, userName };
  }
}
