import { Component, computed, inject, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { ServerActions, textAboutOutcome } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { SheetPageComponent } from '@app/blocks/sheet/sheet-page.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { Dialogs } from '@app/services/dialogs';
import { choicesResource } from '@app/services/server-resource';
import { isSuccess, looksLikeError } from '@app/services/server/response-meaning';
import { get, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { TripKind } from '../route/trip';
import { getCompanyIds } from '../school';
import { UploadedStudent } from './uploaded-student';

/** The server's success message for an upload with routes. The typo is the server's. */
const addedWithRoutesText = 'Addded Successfully';

/** Return values of `uploadStudents`, which decide whether the page removes the chosen file afterwards. */
const removeFile = true;
const keepFile = false;

/** Recognises a successful upload. The general `isSuccess` check would reject messages such as "12 students added". */
const uploadSuccess = {
  isSuccess: (response: unknown, text: string) => {
    const containsAdded = /\badd+ed\b/i.test(text);
    return containsAdded ? !looksLikeError(response) : (isSuccess(response) ?? 'unclear');
  },
  expectedResponse: textAboutOutcome,
};

/** Uploads a spreadsheet of students, who either get no routes or all get the same pick-up and drop routes. */
@Component({
  selector: 'app-skt-excell',
  imports: [ChoiceFieldComponent, FormField, ModeSwitchComponent, SheetPageComponent],
  template: `
    <app-sheet-page heading="Student upload" [upload]="studentUpload">
      <app-mode-switch label="Upload type" [modes]="['New', 'Old']" [(mode)]="mode" />
      @if (assignsRoutes()) {
        <app-choice-field
          class="tool"
          label="Pick-up route"
          placeholder="Pick-up route"
          [choices]="pickUpRoutes"
          [formField]="pickUpField"
        />
        <app-choice-field
          class="tool"
          label="Drop route"
          placeholder="Drop route"
          [choices]="dropRoutes"
          [formField]="dropField"
        />
      }
      <p>
        {{
          assignsRoutes()
            ? 'These routes will be assigned to all students in the file.'
            : 'The students will be added without routes.'
        }}
      </p>
    </app-sheet-page>
  `,
  styles: `
    p {
      flex-basis: 100%;
      color: var(--ink-soft);
    }
  `,
})
export class SktExcellPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly user = inject(Session).user();

  protected readonly mode = signal<'New' | 'Old'>('New');
  /** Whether all students in the file get the selected routes. Otherwise, they're added without routes. */
  protected readonly assignsRoutes = computed(() => this.mode() === 'Old');
  protected readonly pickUpRoutes = this.routeNamesResource('PickUp');
  protected readonly dropRoutes = this.routeNamesResource('Drop');
  private readonly pickUp = signal('');
  private readonly drop = signal('');
  protected readonly pickUpField = form(this.pickUp);
  protected readonly dropField = form(this.drop);

  protected readonly studentUpload = sheetUpload<UploadedStudent>(
    {
      mustBeFirstSheet: true,
      columns: {
        StudentName: { column: 'Student Name', kind: 'untrimmed' },
        RollNo: { column: 'Roll No', kind: 'untrimmed' },
        ParentName: { column: 'Parent Name', kind: 'untrimmed' },
        ParentMobileNumber: { column: 'Parent Mobile Number', kind: 'untrimmed' },
        ParentEmail: { column: 'Parent Email', kind: 'untrimmed' },
        Sex: 'untrimmed',
        ClassId: 'untrimmed',
        SecId: 'untrimmed',
        TagId: 'untrimmed',
      },
      formats: { ParentMobileNumber: 'phone', TagId: 'code' },
      findRecordError: ({ RollNo }, rowNumber) => {
        const isNumber = !Number.isNaN(Number(RollNo));
        return !isNumber && `Roll Number Only Enter Numeric Value\nRow ${rowNumber} has “${RollNo}”`;
      },
      messages: { wrongFile: 'Please insert only Valid excel file (.xlsx)' },
    },
    students => this.uploadStudents(students),
  );

  /** Loads the names of the pick-up or drop routes. Loads nothing in "New" mode, which adds students without routes. */
  private routeNamesResource(tripKind: TripKind) {
    // Unlike most requests, this one identifies the school by the user's ID.
    const { userId } = this.user;
    const request = get('/student/school/routename', { schoolId: userId, branchId: userId, trip: tripKind });
    return choicesResource(() => (this.assignsRoutes() ? request : undefined));
  }

  private async uploadStudents(students: UploadedStudent[]) {
    const assignsRoutes = this.assignsRoutes();
    const pickUpRoute = this.pickUp();
    const dropRoute = this.drop();
    // A typed text that isn't one of the choices leaves the previous route selected.
    const hasUnknownRoute = this.pickUpField().invalid() || this.dropField().invalid();
    if (assignsRoutes && (hasUnknownRoute || !pickUpRoute || !dropRoute)) {
      await this.dialogs.showAlert('Please Selct the Pick Up and Drop Route');
      return keepFile;
    }

    const body = { ...getCompanyIds(this.user), createdby: this.user.userId, value: students };
    const request = assignsRoutes
      ? post('/student/upload/old/excel', { ...body, PickUp: pickUpRoute, Drop: dropRoute })
      : post('/student/upload/new/excel', body);
    const { text: responseText } = await this.serverActions.send(request, {
      successResponse: uploadSuccess,
      noResponseHint: 'Please check Students to see whether they were added.',
    });
    // Reset the routes, because the next file may need different ones.
    if (responseText === addedWithRoutesText) this.resetRouteChoice();
    // If there was no clear response, keep the file so that the user can try again. After a refusal, remove it, because
    // the user usually has to correct it first.
    const hasNoResponse = responseText === undefined;
    return hasNoResponse ? keepFile : removeFile;
  }

  /** Clears the selected routes and switches back to "New" mode, which adds students without routes. */
  private resetRouteChoice() {
    this.mode.set('New');
    this.pickUp.set('');
    this.drop.set('');
  }
}
