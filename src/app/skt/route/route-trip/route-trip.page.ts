import { Component } from '@angular/core';
import { RouteCommonComponent } from '../route-common/route-common.component';

/** Page with the trips of the school's buses. */
@Component({
  selector: 'app-route-trip',
  imports: [RouteCommonComponent],
  template: '<app-route-common />',
  styles: ':host { display: block; height: 100% }',
})
export class RouteTripPage {}
