import { NgComponentOutlet } from '@angular/common';
import { Component, computed, input, Type } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';
import { OperatorCardComponent } from './operators/operator-card.component';
import { OperatorComponent } from './operators/operator.component';
import { ProfileComponent } from '@app/components/profile/profile.component';
import { UserCardComponent } from './users/user-card.component';
import { UsersComponent } from './users/users.component';
import { ManageFleetCardComponent } from './vehicles/manage-fleet-card.component';
import { ManageFleetTableComponent } from './vehicles/manage-fleet-table.component';

/** The components for each section, keyed by the last segment of the URL. */
const sections: Record<string, { phone: Type<unknown>; desktop: Type<unknown> } | undefined> = {
  vehicles: { phone: ManageFleetCardComponent, desktop: ManageFleetTableComponent },
  users: { phone: UserCardComponent, desktop: UsersComponent },
  operators: { phone: OperatorCardComponent, desktop: OperatorComponent },
  profile: { phone: ProfileComponent, desktop: ProfileComponent },
};

/**
 * Lets users manage the company's vehicles, users and operators, and their own profile. The URL determines which
 * section is shown.
 */
@Component({
  selector: 'app-manage-fleet',
  imports: [NgComponentOutlet],
  template: `<ng-container [ngComponentOutlet]="sectionComponent()" />`,
})
export class ManageFleetPage {
  /** The section to show. Set by the router from the URL. */
  readonly pagecomp = input('');

  protected readonly sectionComponent = computed(() => {
    const section = sections[this.pagecomp()];
    return (phoneLayout.matches ? section?.phone : section?.desktop) ?? null;
  });
}
