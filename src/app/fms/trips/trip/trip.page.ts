import { Component } from '@angular/core';
import { TripTableComponent } from './trip-table.component';

@Component({
  selector: 'app-trip',
  imports: [TripTableComponent],
  template: `<app-trip-table />`,
})
export class TripPage {}
