import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { filter, fromEvent, merge, switchMap } from 'rxjs';
import { TabBarComponent } from '@app/blocks/tab-bar/tab-bar.component';
import { ChosenChild } from '../shared/chosen-child';

/** Tabs with the pages about one child. They are updated when the school assigns another bus. */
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

  constructor() {
    const child = inject(ChosenChild);
    const turns = inject(Router).events.pipe(filter(event => event instanceof NavigationEnd));
    const returns = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
    merge(turns, returns)
      .pipe(
        switchMap(() => child.family()),
        takeUntilDestroyed(),
      )
      .subscribe(family => family && child.follow(family));
  }
}
