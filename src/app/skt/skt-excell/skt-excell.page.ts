import { Component, inject, signal } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { TripKind } from '../route/trip';
import { companyOf } from '../school';
import { UploadedStudent } from './uploaded-student';

/** Takes in many students from a spreadsheet: alone, or all on the same routes. */
@Component({
  selector: 'app-skt-excell',
  imports: [ChoiceFieldComponent, ModeSwitchComponent, PageComponent, SheetRowsComponent],
  template: `
    <app-page heading="Student upload" width="form">
      <app-mode-switch label="Kind of upload" [modes]="['New', 'Old']" [(mode)]="mode" />
      <p>
        @if (mode() === 'New') {
          The students come without routes. Choose those for each of them later.
        } @else {
          All students get the same routes.
        }
      </p>
      @if (mode() === 'Old') {
        <div class="routes">
          <app-choice-field label="Pick-up route" required [choices]="pickUps" [(value)]="pickUp" />
          <app-choice-field label="Drop route" required [choices]="drops" [(value)]="drop" />
        </div>
      }
      <app-sheet-rows [of]="students" />
    </app-page>
  `,
  styles: `
    p {
      color: var(--ink-soft);
    }

    .routes {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(240px, 100%), 1fr));
      gap: 16px;
    }
  `,
})
export class SktExcellPage {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly user = inject(Session).user();

  protected readonly mode = signal<'New' | 'Old'>('New');
  protected readonly pickUps = this.routesOf('PickUp');
  protected readonly drops = this.routesOf('Drop');
  protected readonly pickUp = signal<string | undefined>('');
  protected readonly drop = signal<string | undefined>('');

  protected readonly students = sheetUpload<UploadedStudent>(
    {
      first: 'Please Insert Valid Excel File (.xlsx)',
      columns: {
        StudentName: { column: 'Student Name', kind: 'typed' },
        RollNo: { column: 'Roll No', kind: 'typed' },
        ParentName: { column: 'Parent Name', kind: 'typed' },
        ParentMobileNumber: { column: 'Parent Mobile Number', kind: 'typed' },
        ParentEmail: { column: 'Parent Email', kind: 'typed' },
        Sex: 'typed',
        ClassId: 'typed',
        SecId: 'typed',
        TagId: 'typed',
      },
      check: ({ RollNo }) => Number.isNaN(Number(RollNo)) && 'Roll Number Only Enter Numeric Value',
      texts: { wrongFile: 'Please insert only Valid excel file (.xlsx)' },
    },
    students => this.send(students),
  );

  /** Only here the server knows the school by its user. */
  private routesOf(trip: TripKind) {
    const { userId } = this.user;
    return latest(
      () =>
        this.mode() === 'Old'
          ? this.server.words(get('/student/school/routename', { schoolId: userId, branchId: userId, trip }), 'No Data')
          : undefined,
      [],
    );
  }

  /** Any answer ends the file, since it has to be corrected before the next try. */
  private async send(value: UploadedStudent[]) {
    const [PickUp, Drop] = [this.pickUp(), this.drop()];
    const isOld = this.mode() === 'Old';
    if (isOld && !(PickUp && Drop)) {
      await this.dialogs.showConfirm('Please Selct the Pick Up and Drop Route');
      return false;
    }
    const body = { ...companyOf(this.user), createdby: this.user.userId, value };
    const request = isOld
      ? post('/student/upload/old/excel', { ...body, PickUp, Drop })
      : post('/student/upload/new/excel', body);
    const reply = await this.answers.behindLoader(this.server.reply(request));
    if (!reply.answered) {
      await this.dialogs.presentSilence();
      return false;
    }
    // The server has no fixed word for yes here.
    void this.dialogs.showConfirm(reply.text);
    if (reply.text === 'Addded Successfully') this.clear();
    return true;
  }

  private clear() {
    this.mode.set('New');
    this.pickUp.set('');
    this.drop.set('');
  }
}
