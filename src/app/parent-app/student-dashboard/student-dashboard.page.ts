import { Component, inject } from '@angular/core';
import { environment } from '@env/environment';
import { PageComponent } from '@app/blocks/page/page.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { latest } from '@app/services/latest';
import { Session } from '@app/services/session/session';

interface Child {
  stin: string;
  studentName1: string;
  classId?: string;
  sectionId?: string;
}

/** The children of the logged-in parent. */
@Component({
  selector: 'app-student-dashboard',
  imports: [PageComponent],
  template: `
    <app-page heading="My children">
      <ul>
        @for (child of children.value(); track child.stin) {
          <li>
            <strong>{{ child.studentName1 }}</strong>
            @if (child.classId) {
              <span>Class {{ child.classId }} {{ child.sectionId }}</span>
            }
          </li>
        }
      </ul>
      @if (children.failed()) {
        <p role="alert">
          The server does not answer. <button type="button" (click)="children.reload()">Try again</button>
        </p>
      } @else if (!children.loading() && children.value().length === 0) {
        <p>The school has no children on record for this number.</p>
      }
    </app-page>
  `,
  styleUrl: './student-dashboard.page.css',
})
export class StudentDashboardPage {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);

  protected readonly children = latest(() => {
    const parentId = encodeURIComponent(this.session.text('userName') ?? '');
    return this.ajax.ajaxGet<Child[]>(`${environment.serverUrl.web}/parentapp/dashboard?parentId=${parentId}`);
  }, []);
}
