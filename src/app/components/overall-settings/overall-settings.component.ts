import { Component, input } from '@angular/core';
import { AccountSettings } from './account-settings';
import { GeneralSettingsComponent } from './general-settings.component';
import { GeneralSettings } from './general-settings';

/** General settings for the user's account. */
@Component({
  selector: 'app-overall-settings',
  imports: [GeneralSettingsComponent],
  template: `<app-general-settings [pageType]="pageType()" />`,
  providers: [{ provide: GeneralSettings, useClass: AccountSettings }],
})
export class OverallSettingsComponent {
  /** "All" for the whole fleet. Any other value means the selected vehicle, and adds its watch mode settings. */
  readonly pageType = input.required<string>();
}
