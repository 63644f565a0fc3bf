import { Component, input } from '@angular/core';
import { AccountSettings } from './account-settings';
import { GeneralSettingsComponent } from './general-settings.component';
import { SettingsWay } from './settings-way';

/** The general settings of the user's account, for any screen that wants to offer them. */
@Component({
  selector: 'app-overall-settings',
  imports: [GeneralSettingsComponent],
  template: `<app-general-settings [pageType]="pageType()" />`,
  providers: [{ provide: SettingsWay, useClass: AccountSettings }],
})
export class OverallSettingsComponent {
  /** "All", or anything else for the chosen vehicle. */
  readonly pageType = input.required<string>();
}
