import { Component, computed, inject, linkedSignal } from '@angular/core';
import { map } from 'rxjs';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { parseDay, toIsoDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { today } from '@app/services/today';
import { SelectedChild } from '../shared/selected-child';
import type { AttendanceMonth } from './attendance-month';
import { buildCalendarCells, getAttendanceMark } from './month';

const noAttendance: Omit<AttendanceMonth, 'month'> = { absent: [], present: [], holiday: [] };
const markDescriptions = { present: 'at school', absent: 'absent', holiday: 'holiday' };

/**
 * Calendar with the child's attendance. Users can browse other months, but we only load attendance for the current one.
 */
@Component({
  selector: 'app-attendence-report',
  imports: [ResourceStatusComponent, IonIcon, PageComponent],
  template: `
    <app-page back="/student-overview" heading="Attendance">
      <div class="panel">
        <header>
          <button type="button" class="icon-button" aria-label="Previous month" (click)="changeMonth(-1)">
            <ion-icon name="chevron-back-outline" aria-hidden="true" />
          </button>
          <h2 aria-live="polite">{{ title() }}</h2>
          <button type="button" class="icon-button" aria-label="Next month" (click)="changeMonth(1)">
            <ion-icon name="chevron-forward-outline" aria-hidden="true" />
          </button>
        </header>
        <ul>
          @for (weekday of days; track weekday) {
            <li class="name">{{ weekday }}</li>
          }
          @for (cell of cells(); track $index) {
            <li [class]="cell.mark" [attr.aria-label]="cell.label">{{ cell.day }}</li>
          }
        </ul>
        <app-resource-status [resource]="attendance">
          @if (isCurrentMonth()) {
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
  private readonly stin = inject(SelectedChild).stin;

  /** The current month as "yyyy-MM". */
  private readonly currentMonth = computed(() => today().slice(0, 7));
  /** First day of the month that the calendar shows. */
  private readonly date = linkedSignal(() => parseDay(`${this.currentMonth()}-01`));

  protected readonly days = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
  protected readonly attendance = serverResource(() => {
    const currentMonth = this.currentMonth();
    const request = get('/parentapp/attendance', { stin: this.stin(), period: currentMonth });
    return this.server
      .loadRecord<Partial<AttendanceMonth>>(request)
      .pipe(map(response => response && toAttendance(response, currentMonth)));
  }, noAttendance);

  protected readonly title = computed(() => this.date().toLocaleDateString('en', { month: 'long', year: 'numeric' }));
  protected readonly isCurrentMonth = computed(() => toIsoDate(this.date()).startsWith(this.currentMonth()));
  protected readonly cells = computed(() =>
    buildCalendarCells(this.date()).map(day => {
      if (!day) return { day: '', mark: '', label: '' };
      const dayOfMonth = Number(day.slice(-2));
      const mark = getAttendanceMark(day, this.attendance.value());
      return { day: dayOfMonth, mark, label: mark ? `${dayOfMonth}, ${markDescriptions[mark]}` : '' };
    }),
  );

  protected changeMonth(offset: 1 | -1) {
    this.date.update(firstDay => new Date(firstDay.getFullYear(), firstDay.getMonth() + offset, 1));
  }
}

/** Reads the attendance from a response. Returns empty lists unless the response is for the month we requested. */
function toAttendance({ month, absent, present, holiday }: Partial<AttendanceMonth>, requestedMonth: string) {
  if (month !== requestedMonth) return noAttendance;
  return { absent: absent ?? [], present: present ?? [], holiday: holiday ?? [] };
}
