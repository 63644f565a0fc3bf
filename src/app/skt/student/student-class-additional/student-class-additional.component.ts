import { Component, input } from '@angular/core';
import { ClassAdditionalComponent } from '../../classes/class-additional/class-additional.component';
import { SchoolClass } from '../../classes/school-class';

/** The class form as a standalone page. */
@Component({
  selector: 'app-student-class-additional',
  imports: [ClassAdditionalComponent],
  template: `<app-class-additional [value]="data()" />`,
})
export class StudentClassAdditionalComponent {
  readonly data = input<SchoolClass>();
}
