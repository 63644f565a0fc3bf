import { Component, computed, inject, input, signal } from '@angular/core';
import { required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { MapComponent } from '@app/blocks/map/map.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { choicesByKeyResource, choicesResource, isKnownToBeEmpty, mapResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { ClassAdditionalComponent } from '../../classes/class-additional/class-additional.component';
import { ParentAdditionalComponent } from '../../parent/parent-additional/parent-additional.component';
import { RouteCommonComponent } from '../../route/route-common/route-common.component';
import { getCompanyIds, getSchoolIds } from '../../school';
import { TagAdditionalComponent } from '../../tag/tag-additional/tag-additional.component';
import { StudentWithTrips } from '../student';
import {
  createPopupOpener,
  createAlertModeChoices,
  classSectionsResource,
  listGenders,
  createParentChoices,
  createStopChoices,
  tagIdsResource,
} from '../student-choices';
import { TickListComponent } from '../tick-list.component';
import { smsTemplates } from './sms-templates';

/** The server expects these keys, even though they're always empty. */
const emptyRequiredKeys = { latlng: '', shape: '', userImage: '', alerttype: '' };

/**
 * Form for adding or editing a student, including bus trips and the alert mode. Users can also add missing parents,
 * classes, tags and routes from here.
 */
@Component({
  selector: 'app-student-addtional',
  imports: [IonButton, MapComponent, recordParts, TickListComponent],
  template: `
    @let entries = studentForm.entries;
    <app-record-form popup size="large" noun="student" [record]="studentForm">
      <app-input label="Name" [formField]="entries.studentName" />
      <app-input label="Roll number" [formField]="entries.rollNo" />
      <app-field label="Gender">
        <select [formField]="entries.sex">
          @for (gender of genders(); track gender) {
            <option [value]="gender">{{ gender }}</option>
          }
        </select>
      </app-field>
      <app-input label="Contact number" type="tel" [formField]="entries.contactNo" />
      <app-choice-field
        label="Parent"
        [choices]="parents.ids"
        [textOf]="parents.getName"
        [formField]="entries.parentName"
      >
        <ion-button class="tool" fill="outline" aria-label="New parent" (click)="addParent()">New</ion-button>
      </app-choice-field>
      <app-choice-field label="Class" [choices]="classes" [formField]="entries.classId">
        <ion-button class="tool" fill="outline" aria-label="New class" (click)="addClass()">New</ion-button>
      </app-choice-field>
      <app-choice-field label="Section" [choices]="sections" [formField]="entries.sectionId" />
      <app-choice-field label="Tag" [choices]="tags" [formField]="entries.tagId">
        <ion-button class="tool" fill="outline" aria-label="New tag" (click)="addTag()">New</ion-button>
      </app-choice-field>
      <app-choice-field
        label="Alert mode"
        [choices]="alertModes.ids"
        [textOf]="alertModes.getName"
        [formField]="entries.messageAlert"
      />
      <app-choice-field label="Pick-up trip" [choices]="trips" [formField]="entries.pickupTrip" />
      <app-choice-field label="Pick-up route" [choices]="routes" [formField]="entries.pickupRoute" />
      <app-choice-field
        label="Pick-up stop"
        [choices]="stops.ids"
        [textOf]="stops.getName"
        [formField]="entries.pickupStop"
      />
      <app-choice-field label="Drop trip" [choices]="trips" [formField]="entries.dropTrip" />
      <app-choice-field label="Drop route" [choices]="routes" [formField]="entries.dropRoute" />
      <app-choice-field
        label="Drop stop"
        [choices]="stops.ids"
        [textOf]="stops.getName"
        [formField]="entries.dropStop"
      />
      <app-map below cluster />
      <app-tick-list below label="Example messages to parents" [choices]="smsTemplates" [(value)]="selectedTemplates" />
      <ion-button foot="start" fill="outline" (click)="openRoutes()">Routes and trips</ion-button>
    </app-record-form>
  `,
  styleUrl: './student-addtional.component.css',
})
export class StudentAddtionalComponent {
  private readonly user = inject(Session).user();

  /** The student to edit, or `undefined` when adding one. */
  readonly value = input<StudentWithTrips & { stin: string }>();

  protected readonly genders = computed(() => listGenders(this.value()?.sex));
  protected readonly parents = createParentChoices();
  protected readonly alertModes = createAlertModeChoices();
  protected readonly tags = tagIdsResource();
  protected readonly classes = mapResource(classSectionsResource(), Object.keys);
  protected readonly sections = choicesByKeyResource(
    () => get('/student/SectionIds', getSchoolIds(this.user)),
    'sectionId',
  );
  protected readonly stops = createStopChoices();
  protected readonly routes = choicesResource(() => get('/student/route', getSchoolIds(this.user)));
  protected readonly trips = choicesResource(() =>
    get('/student/getPreferences', { key: 'trip', companyId: this.user.companyId }),
  );

  protected readonly addParent = createPopupOpener(ParentAdditionalComponent, {
    reloadAfterClosing: [this.parents.ids],
  });
  protected readonly addClass = createPopupOpener(ClassAdditionalComponent, {
    reloadAfterClosing: [this.classes, this.sections],
  });
  protected readonly addTag = createPopupOpener(TagAdditionalComponent, { reloadAfterClosing: [this.tags] });
  protected readonly openRoutes = createPopupOpener(RouteCommonComponent, {
    reloadAfterClosing: [this.trips, this.routes, this.stops.ids],
  });

  /** Only examples for the user. The selected ones aren't sent to the server. */
  protected readonly smsTemplates = smsTemplates;
  protected readonly selectedTemplates = signal<readonly string[]>([smsTemplates[1]]);

  protected readonly studentForm = recordForm({
    editedRecord: this.value,
    defaults: () => ({
      rollNo: '',
      studentName: '',
      contactNo: '',
      sex: 'Male',
      parentName: '',
      sectionId: '',
      classId: '',
      tagId: '',
      pickupRoute: '',
      pickupTrip: '',
      pickupStop: '',
      dropRoute: '',
      dropTrip: '',
      dropStop: '',
      messageAlert: '',
    }),
    optionalFields: 'all',
    rules: ({ sectionId, classId, tagId }) => {
      required(classId);
      required(tagId);
      required(sectionId, { when: () => !isKnownToBeEmpty(this.sections) });
    },
    request: (entries, editedStudent) => {
      const record = {
        ...entries,
        messageAlert: entries.messageAlert ? Number(entries.messageAlert) : null,
        mode: editedStudent ? '' : 'NEW',
        ...emptyRequiredKeys,
        schoolId: this.user.companyId,
        ...getCompanyIds(this.user),
      };
      return editedStudent
        ? post('/student/updateStudent', { ...record, stin: String(editedStudent.stin) })
        : post('/student/addStudent', record);
    },
    successResponse: { 'Added Successfully': 'Added Successfully', 'Updated Successfully': 'Updated Successfully' },
    refusalMessages: { '': 'Contact Support team' },
    showMessageAs: 'toast',
  });
}
