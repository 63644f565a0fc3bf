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

/** The sections, by the last segment of the URL. */
const sections: Record<string, { phone: Type<unknown>; desktop: Type<unknown> } | undefined> = {
  vehicles: { phone: ManageFleetCardComponent, desktop: ManageFleetTableComponent },
  users: { phone: UserCardComponent, desktop: UsersComponent },
  operators: { phone: OperatorCardComponent, desktop: OperatorComponent },
  profile: { phone: ProfileComponent, desktop: ProfileComponent },
};

/** The master data that a fleet owner manages, one section at a time. */
@Component({
  selector: 'app-manage-fleet',
  imports: [NgComponentOutlet],
  template: `<ng-container [ngComponentOutlet]="sectionComponent()" />`,
})
export class ManageFleetPage {
  /** The section, from the URL. */
  readonly pagecomp = input('');

  protected readonly sectionComponent = computed(() => {
    const section = sections[this.pagecomp()];
    return (phoneLayout.matches ? section?.phone : section?.desktop) ?? null;
  });
}
