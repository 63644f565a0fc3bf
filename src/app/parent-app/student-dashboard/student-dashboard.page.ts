import { Component, inject } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import type { Child } from '../shared/child';

/** The children of the logged-in parent. */
@Component({
  selector: 'app-student-dashboard',
  imports: [AnswerComponent, PageComponent],
  template: `
    <app-page width="form" heading="My children">
      <app-answer none="The school has no children on record for this number." [of]="children">
        <ul>
          @for (child of children.value(); track child.stin) {
            <li class="panel">
              <strong>{{ child.studentName1 }}</strong>
              @if (child.classId) {
                <span>Class {{ child.classId }} {{ child.sectionId }}</span>
              }
            </li>
          }
        </ul>
      </app-answer>
    </app-page>
  `,
  styleUrl: './student-dashboard.page.css',
})
export class StudentDashboardPage {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly children = latest(
    () => this.server.list<Child>(get('/parentapp/dashboard', { parentId: this.session.user().userId })),
    [],
  );
}
