import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { filter, fromEvent, merge, switchMap } from 'rxjs';
import { TabBarComponent } from '@app/blocks/tab-bar/tab-bar.component';
import { ChosenChild } from '../shared/chosen-child';

/** The pages about one child. They begin anew when the school gives it another bus. */
@Component({
  selector: 'app-parent-tab',
  imports: [RouterOutlet, TabBarComponent],
  template: `
    @for (vin of [vin()]; track vin) {
      <div><router-outlet /></div>
    }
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
  private readonly child = inject(ChosenChild);
  /** Only an answer changes it: a log-out takes the bus away too, and would begin the page once more. */
  protected readonly vin = signal(this.child.bus()?.vin);

  protected readonly tabs = [
    { name: 'Stops', icon: 'list-outline', route: '/parent-tab/routmap' },
    { name: 'Bus', icon: 'bus-outline', route: '/parent-tab/student-livetrack' },
    { name: 'Overview', icon: 'pie-chart-outline', route: '/parent-tab/student-overview' },
    { name: 'Alerts', icon: 'notifications-outline', route: '/parent-tab/alerts' },
    { name: 'School', icon: 'school-outline', route: '/parent-tab/about' },
  ];

  constructor() {
    const turns = inject(Router).events.pipe(filter(event => event instanceof NavigationEnd));
    const returns = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
    merge(turns, returns)
      .pipe(
        switchMap(() => this.child.family()),
        takeUntilDestroyed(),
      )
      .subscribe(family => {
        if (family) this.child.follow(family);
        this.vin.set(this.child.bus()?.vin);
      });
  }
}
