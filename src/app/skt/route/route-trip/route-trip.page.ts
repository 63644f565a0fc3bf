import { Component } from '@angular/core';
import { RouteCommonComponent } from '../route-common/route-common.component';

/** Page that lists the school's bus trips. */
@Component({
  selector: 'app-route-trip',
  imports: [RouteCommonComponent],
  template: '<app-route-common />',
  styles: ':host { display: block; height: 100% }',
})
export class RouteTripPage {}
