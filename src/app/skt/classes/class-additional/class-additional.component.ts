import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../../school';
import { SchoolClass } from '../school-class';

/** Form to add or edit a section of a class. */
@Component({
  selector: 'app-class-additional',
  imports: [recordParts],
  template: `
    @let entries = sectionForm.entries;
    <app-record-form popup noun="class" [record]="sectionForm">
      <app-input label="Class id" [formField]="entries.classId" />
      <app-input label="Section id" [formField]="entries.sectionId" />
      <app-input label="Tutor" [formField]="entries.tutor" />
      <app-input label="Description" [formField]="entries.classDescription" />
    </app-record-form>
  `,
})
export class ClassAdditionalComponent {
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** The section to edit. Missing for a new section. */
  readonly value = input<SchoolClass>();

  protected readonly sectionForm = recordForm({
    record: this.value,
    defaults: () => ({ classId: '', sectionId: '', tutor: '', classDescription: '' }),
    allowMissingStoredValues: true,
    optionalFields: ['tutor', 'classDescription'],
    rules: ({ classId, sectionId }) => {
      // The ids can't change, because the records of students refer to them.
      const isExistingSection = () => !!this.value();
      readonly(classId, isExistingSection);
      readonly(sectionId, isExistingSection);
    },
    request: (entries, editedSection) => {
      const path = editedSection ? serverPaths.classUpdate : serverPaths.classAddition;
      return post(path, { ...this.schoolIds, ...entries });
    },
    successResponse: anySuccess('Class Details Added Successfully'),
    whenEditing: { successResponse: anySuccess('Class Details Updated Successfully') },
  });
}
