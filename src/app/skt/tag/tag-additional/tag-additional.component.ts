import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { saved } from '../../registers';
import { schoolOf } from '../../school';
import { Tag } from '../tag';

/** Form to add or edit a tag. */
@Component({
  selector: 'app-tag-additional',
  imports: [recordParts],
  template: `
    @let entries = tag.entries;
    <app-record-form popup noun="tag" [record]="tag">
      <app-input label="Tag id" inputmode="numeric" [formField]="entries.tagId" />
      <app-input label="Tag type" [formField]="entries.tagType" />
    </app-record-form>
  `,
})
export class TagAdditionalComponent {
  private readonly school = schoolOf(inject(Session).user());

  readonly value = input<Tag>();

  protected readonly tag = recordForm({
    record: this.value,
    defaults: () => ({ tagId: '', tagType: '' }),
    allowStoredGaps: true,
    // Read-only for existing tags, because students are assigned to a tag by its id.
    rules: ({ tagId }) => readonly(tagId, () => !!this.value()),
    request: (tag, edited) =>
      post(edited ? provisionalPaths.tagUpdate : provisionalPaths.tagAddition, { ...this.school, ...tag }),
    successResponse: saved('Tag Details'),
  });
}
