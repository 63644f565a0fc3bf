import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { filter, fromEvent, merge, switchMap } from 'rxjs';
import { TabBarComponent } from '@app/blocks/tab-bar/tab-bar.component';
import { SelectedChild } from '../shared/selected-child';

/**
 * Tab bar and pages for the selected child. Reloads the list of children whenever a page opens or the app becomes
 * visible again, because the school may have assigned a different bus.
 */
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
    const selectedChild = inject(SelectedChild);
    const pageOpened = inject(Router).events.pipe(filter(event => event instanceof NavigationEnd));
    const appBecameVisible = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
    merge(pageOpened, appBecameVisible)
      .pipe(
        switchMap(() => selectedChild.loadChildren()),
        takeUntilDestroyed(),
      )
      .subscribe(children => {
        if (children) selectedChild.updateFrom(children);
      });
  }
}
