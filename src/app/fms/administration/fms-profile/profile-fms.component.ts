import { Component } from '@angular/core';
import { ProfileConfig } from '@app/components/profile/profile-config';
import { ProfileComponent } from '@app/components/profile/profile.component';

const haulierProfileConfig: ProfileConfig = { contactLength: 10, emptyPasswordKeepsCurrent: true };

@Component({
  selector: 'app-profile-fms',
  imports: [ProfileComponent],
  providers: [{ provide: ProfileConfig, useValue: haulierProfileConfig }],
  template: `<app-profile />`,
})
export class ProfileFmsComponent {}
