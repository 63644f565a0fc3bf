import { Component, input } from '@angular/core';
import { AccountSettings } from './account-settings';
import { GeneralSettingsComponent } from './general-settings.component';
import { SettingsWay } from './settings-way';

/** General settings that are stored with the user's account. */
@Component({
  selector: 'app-overall-settings',
  imports: [GeneralSettingsComponent],
  template: `<app-general-settings [pageType]="pageType()" />`,
  providers: [{ provide: SettingsWay, useClass: AccountSettings }],
})
export class OverallSettingsComponent {
  /** "All", or anything else for the selected vehicle. */
  readonly pageType = input.required<string>();
}
