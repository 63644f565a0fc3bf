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

/** Form to add or edit a class. Each section of a class has its own record. */
@Component({
  selector: 'app-class-additional',
  imports: [recordParts],
  template: `
    @let entries = classForm.entries;
    <app-record-form popup noun="class" [record]="classForm">
      <app-input label="Class id" [formField]="entries.classId" />
      <app-input label="Section id" [formField]="entries.sectionId" />
      <app-input label="Tutor" [formField]="entries.tutor" />
      <app-input label="Description" [formField]="entries.classDescription" />
    </app-record-form>
  `,
})
export class ClassAdditionalComponent {
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** The class to edit, or `undefined` when adding one. */
  readonly value = input<SchoolClass>();

  protected readonly classForm = recordForm({
    editedRecord: this.value,
    defaults: () => ({ classId: '', sectionId: '', tutor: '', classDescription: '' }),
    allowMissingStoredValues: true,
    optionalFields: ['tutor', 'classDescription'],
    rules: ({ classId, sectionId }) => {
      // Student records refer to these IDs, so they can't be changed later.
      const isExistingClass = () => !!this.value();
      readonly(classId, isExistingClass);
      readonly(sectionId, isExistingClass);
    },
    request: (entries, editedClass) => {
      const path = editedClass ? serverPaths.classUpdate : serverPaths.classAddition;
      return post(path, { ...this.schoolIds, ...entries });
    },
    successResponse: anySuccess({ message: 'Class Details Added Successfully' }),
    optionsWhenEditing: { successResponse: anySuccess({ message: 'Class Details Updated Successfully' }) },
  });
}
