import { Component } from '@angular/core';
import { ProfileFmsComponent } from './profile-fms.component';

@Component({
  selector: 'app-fms-profile',
  imports: [ProfileFmsComponent],
  template: `<app-profile-fms />`,
})
export class FmsProfilePage {}
