import { Component, computed, inject, linkedSignal } from '@angular/core';
import { map } from 'rxjs';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { parseDay, isoDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { today } from '@app/services/today';
import { ChosenChild } from '../shared/chosen-child';
import type { AttendanceMonth } from './attendance-month';
import { calendarOf, markOf } from './month';

const unknown = { absent: [], present: [], holiday: [] };
const words = { present: 'at school', absent: 'absent', holiday: 'holiday', '': '' };

/** Calendar of this month with the days on which the child was at school, was absent or had a holiday. */
@Component({
  selector: 'app-attendence-report',
  imports: [ResourceStatusComponent, IonIcon, PageComponent],
  template: `
    <app-page back="/student-overview" heading="Attendance">
      <div class="panel">
        <header>
          <button type="button" class="icon-button" aria-label="Previous month" (click)="turn(-1)">
            <ion-icon name="chevron-back-outline" aria-hidden="true" />
          </button>
          <h2 aria-live="polite">{{ title() }}</h2>
          <button type="button" class="icon-button" aria-label="Next month" (click)="turn(1)">
            <ion-icon name="chevron-forward-outline" aria-hidden="true" />
          </button>
        </header>
        <ul>
          @for (day of days; track day) {
            <li class="name">{{ day }}</li>
          }
          @for (cell of cells(); track $index) {
            <li [class]="cell.mark" [attr.aria-label]="cell.label">{{ cell.day }}</li>
          }
        </ul>
        <app-resource-status [resource]="attendance">
          @if (isAsked()) {
            <p>
              <span class="present">At school</span>
              <span class="absent">Absent</span>
              <span class="holiday">Holiday</span>
            </p>
          } @else {
            <p>Attendance is shown for this month only.</p>
          }
        </app-resource-status>
      </div>
    </app-page>
  `,
  styleUrl: './attendence-report.page.css',
})
export class AttendenceReportPage {
  private readonly server = inject(Server);
  private readonly stin = inject(ChosenChild).stin;

  private readonly period = computed(() => today().slice(0, 7));
  private readonly date = linkedSignal(() => parseDay(`${this.period()}-01`));

  protected readonly days = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
  protected readonly attendance = serverResource<Pick<AttendanceMonth, 'absent' | 'present' | 'holiday'>>(() => {
    const period = this.period();
    return this.server
      .loadRecord<Partial<AttendanceMonth>>(get('/parentapp/attendance', { stin: this.stin(), period }))
      .pipe(
        map(response => {
          // Show no attendance if the response is about another month.
          if (response?.month !== period) return response && unknown;
          const { absent, present, holiday } = response;
          return { absent: absent ?? [], present: present ?? [], holiday: holiday ?? [] };
        }),
      );
  }, unknown);

  protected readonly title = computed(() => this.date().toLocaleDateString('en', { month: 'long', year: 'numeric' }));
  protected readonly isAsked = computed(() => isoDate(this.date()).startsWith(this.period()));
  protected readonly cells = computed(() =>
    calendarOf(this.date()).map(day => {
      const mark = markOf(day, this.attendance.value());
      const number = day && String(Number(day.slice(-2)));
      return { day: number, mark, label: mark && `${number}, ${words[mark]}` };
    }),
  );

  protected turn(months: 1 | -1) {
    this.date.update(date => new Date(date.getFullYear(), date.getMonth() + months, 1));
  }
}
