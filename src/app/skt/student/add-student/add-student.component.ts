import { Component, computed, inject, input } from '@angular/core';
import { required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { isKnownToBeEmpty, mapResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { ClassAdditionalComponent } from '../../classes/class-additional/class-additional.component';
import { ParentAdditionalComponent } from '../../parent/parent-additional/parent-additional.component';
import { TagAdditionalComponent } from '../../tag/tag-additional/tag-additional.component';
import {
  createPopupOpener,
  classSectionsResource,
  studentDetailsResource,
  listGenders,
  createParentChoices,
  tagIdsResource,
} from '../student-choices';
import { refusalOptions } from '../refusal-options';
import { StudentInfo } from '../student';

/** Sent as the second name, which the form doesn't ask for. */
const noSecondName = '--';

/** Alert mode for new students, as a code from the server's list of modes. The school can change it later. */
const initialAlertMode = 1;

const newStudent: StudentInfo = {
  rollNo: '',
  studentName1: '',
  sex: 'Male',
  classId: '',
  sectionId: '',
  tagId: '',
  parentId: '',
  dob: '',
  address: '',
  district: '',
  state: '',
  pincode: '',
};

/** Form for adding a student, or editing a student's personal data. */
@Component({
  selector: 'app-add-student',
  imports: [IonButton, recordParts],
  template: `
    @let entries = studentForm.entries;
    <app-record-form popup size="large" [heading]="value() ? 'Edit student' : 'New student'" [record]="studentForm">
      <app-input label="Name" [formField]="entries.studentName1" />
      <app-input label="Roll number" [formField]="entries.rollNo" />
      <app-field label="Gender">
        <select [formField]="entries.sex">
          @for (gender of genders(); track gender) {
            <option [value]="gender">{{ gender }}</option>
          }
        </select>
      </app-field>
      <app-input label="Date of birth" type="date" [formField]="entries.dob" />
      <app-choice-field label="Class" [choices]="classes" [formField]="entries.classId">
        <ion-button class="tool" fill="outline" aria-label="New class" (click)="addClass()">New</ion-button>
      </app-choice-field>
      <app-choice-field
        label="Section"
        [choices]="sections"
        [dependsOn]="entries.classId"
        [formField]="entries.sectionId"
      />
      <app-choice-field
        label="Parent"
        [choices]="parents.ids"
        [textOf]="parents.getName"
        [formField]="entries.parentId"
      >
        <ion-button class="tool" fill="outline" aria-label="New parent" (click)="addParent()">New</ion-button>
      </app-choice-field>
      <app-choice-field label="Tag" [choices]="tags" [formField]="entries.tagId">
        <ion-button class="tool" fill="outline" aria-label="New tag" (click)="addTag()">New</ion-button>
      </app-choice-field>
      <app-input label="Address" [formField]="entries.address" />
      <app-input label="District" [formField]="entries.district" />
      <app-input label="State" [formField]="entries.state" />
      <app-input label="PIN code" inputmode="numeric" [formField]="entries.pincode" />
    </app-record-form>
  `,
})
export class AddStudentComponent {
  private readonly companyId = inject(Session).user().companyId;

  /** ID of the student to edit, or `undefined` when adding one. */
  readonly value = input<string>();

  protected readonly parents = createParentChoices();
  protected readonly tags = tagIdsResource();
  private readonly sectionsByClass = classSectionsResource();
  protected readonly classes = mapResource(this.sectionsByClass, Object.keys);
  protected readonly sections = mapResource(this.sectionsByClass, sectionsByClass => {
    const selectedClass = this.studentForm.entries.classId().value();
    return (sectionsByClass[selectedClass] ?? []).map(String);
  });

  protected readonly addParent = createPopupOpener(ParentAdditionalComponent, {
    reloadAfterClosing: [this.parents.ids],
  });
  protected readonly addClass = createPopupOpener(ClassAdditionalComponent, { reloadAfterClosing: [this.classes] });
  protected readonly addTag = createPopupOpener(TagAdditionalComponent, { reloadAfterClosing: [this.tags] });

  private readonly storedInfo = mapResource(studentDetailsResource(this.value), details => details?.studentinfo);
  protected readonly genders = computed(() => listGenders(this.storedInfo.value()?.sex));

  protected readonly studentForm = recordForm({
    editedRecord: this.storedInfo,
    defaults: () => newStudent,
    // Students imported from a spreadsheet have no date of birth.
    allowMissingStoredValues: true,
    // Not all classes have sections, so the rule below decides whether one is required.
    optionalFields: ['sectionId'],
    rules: ({ classId, sectionId }, isMissingInRecord) =>
      required(sectionId, {
        when: ({ valueOf }) => this.needsSection(valueOf(classId)) && !isMissingInRecord('sectionId'),
      }),
    request: entries => {
      const { companyId } = this;
      const schoolIds = { schoolId: companyId, updateBy: companyId, branchId: companyId };
      const student = { ...entries, studentName2: noSecondName, ...schoolIds };
      const editedStudentId = this.value();
      return editedStudentId
        ? post('/student/update/studentdetails', { ...student, stin: editedStudentId })
        : post('/student/add/studentdetails', { ...student, messageAlert: initialAlertMode });
    },
    successResponse: {
      success: 'Student Details Added Sucessfully',
      Updated: 'Student Details Updated sucessfully',
    },
    ...refusalOptions,
  });

  /** Whether the selected class requires a section. Only `false` if we know that it has none. */
  private needsSection(selectedClass: string) {
    if (!selectedClass) return true;
    return !isKnownToBeEmpty(this.sections);
  }
}
