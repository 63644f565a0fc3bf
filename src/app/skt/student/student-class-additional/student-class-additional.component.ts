import { Component, input } from '@angular/core';
import { ClassAdditionalComponent } from '../../classes/class-additional/class-additional.component';
import { SchoolClass } from '../../classes/school-class';

/** The form for a class, as a page of its own. */
@Component({
  selector: 'app-student-class-additional',
  imports: [ClassAdditionalComponent],
  template: `<app-class-additional [value]="data()" />`,
})
export class StudentClassAdditionalComponent {
  readonly data = input<SchoolClass>();
}
