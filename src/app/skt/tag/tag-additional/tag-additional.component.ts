import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../../school';
import { Tag } from '../tag';

/** Form for adding or editing a tag. */
@Component({
  selector: 'app-tag-additional',
  imports: [recordParts],
  template: `
    @let entries = tagForm.entries;
    <app-record-form popup noun="tag" [record]="tagForm">
      <app-input label="Tag id" inputmode="numeric" [formField]="entries.tagId" />
      <app-input label="Tag type" [formField]="entries.tagType" />
    </app-record-form>
  `,
})
export class TagAdditionalComponent {
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** The tag to edit, or `undefined` when adding one. */
  readonly value = input<Tag>();

  protected readonly tagForm = recordForm({
    editedRecord: this.value,
    defaults: () => ({ tagId: '', tagType: '' }),
    allowMissingStoredValues: true,
    rules: ({ tagId }) => {
      // Students are assigned to a tag by its ID, so an existing tag must keep it.
      const isExistingTag = () => !!this.value();
      readonly(tagId, isExistingTag);
    },
    request: (entries, editedTag) => {
      const path = editedTag ? serverPaths.tagUpdate : serverPaths.tagAddition;
      return post(path, { ...this.schoolIds, ...entries });
    },
    successResponse: anySuccess({ message: 'Tag Details Added Successfully' }),
    optionsWhenEditing: { successResponse: anySuccess({ message: 'Tag Details Updated Successfully' }) },
  });
}
