import { Component } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { TabBarComponent } from '@app/blocks/tab-bar/tab-bar.component';

/** The pages about one child. */
@Component({
  selector: 'app-parent-tab',
  imports: [RouterOutlet, TabBarComponent],
  template: `
    <div><router-outlet /></div>
    <app-tab-bar [tabs]="tabs" />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    div {
      flex: 1;
      min-height: 0;
    }
  `,
})
export class ParentTabPage {
  protected readonly tabs = [
    { name: 'Stops', icon: 'list-outline', route: '/parent-tab/routmap' },
    { name: 'Bus', icon: 'bus-outline', route: '/parent-tab/student-livetrack' },
    { name: 'Overview', icon: 'pie-chart-outline', route: '/parent-tab/student-overview' },
    { name: 'Alerts', icon: 'notifications-outline', route: '/parent-tab/alerts' },
    { name: 'School', icon: 'school-outline', route: '/parent-tab/about' },
  ];
}
