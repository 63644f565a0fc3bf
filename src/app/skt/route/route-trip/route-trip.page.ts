import { Component } from '@angular/core';
import { RouteCommonComponent } from '../route-common/route-common.component';

/** The trips of the school's buses, as a page. */
@Component({
  selector: 'app-route-trip',
  imports: [RouteCommonComponent],
  template: '<app-route-common />',
  styles: ':host { display: block; height: 100% }',
})
export class RouteTripPage {}
