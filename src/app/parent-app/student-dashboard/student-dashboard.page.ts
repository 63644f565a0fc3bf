import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { serverResource } from '@app/services/server-resource';
import { Child, getChildName } from '../shared/child';
import { SelectedChild } from '../shared/selected-child';

/** Start page for parents, where they choose which of their children to follow. */
@Component({
  selector: 'app-student-dashboard',
  imports: [ResourceStatusComponent, IonIcon, PageComponent],
  template: `
    <app-page width="form" heading="My children">
      <app-resource-status
        fills
        emptyMessage="The school has no children on record for this number."
        [resource]="children"
      >
        <ul>
          @for (child of children.value(); track child.stin) {
            <li class="panel">
              <button type="button" (click)="openChild(child)">
                <ion-icon class="tinted" name="school-outline" aria-hidden="true" />
                <strong>{{ getChildName(child) }}</strong>
                <ion-icon name="chevron-forward-outline" aria-hidden="true" />
                <span>
                  @if (child.classId) {
                    Class {{ child.classId }} {{ child.sectionId }} ·
                  }
                  {{ child.SelectedVin ? 'Bus ' + (child.SelectedVin.plateNo ?? '') : 'No school bus' }}
                </span>
              </button>
            </li>
          }
        </ul>
      </app-resource-status>
    </app-page>
  `,
  styleUrl: './student-dashboard.page.css',
})
export class StudentDashboardPage {
  private readonly selectedChild = inject(SelectedChild);
  private readonly router = inject(Router);

  protected readonly getChildName = getChildName;

  protected readonly children = serverResource(() => this.selectedChild.loadChildren(), []);

  protected openChild(child: Child) {
    this.selectedChild.select(child);
    void this.router.navigateByUrl('/parent-tab/routmap');
  }
}
