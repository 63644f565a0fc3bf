import { Component } from '@angular/core';
import { ProfileWay } from '@app/components/profile/profile-way';
import { ProfileComponent } from '@app/components/profile/profile.component';

const haulierWay: ProfileWay = { contactLength: 10, keepsPassword: true };

@Component({
  selector: 'app-profile-fms',
  imports: [ProfileComponent],
  providers: [{ provide: ProfileWay, useValue: haulierWay }],
  template: `<app-profile />`,
})
export class ProfileFmsComponent {}
