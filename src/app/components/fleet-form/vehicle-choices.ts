import { inject, Injectable } from '@angular/core';
import { serverResource, choicesResource } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { fleetManagers } from '../vehicle-fitting/vehicle-fitting';
import { companyOperators } from '../operatorform/operator-list';

/** Choices of the vehicle form. */
@Injectable()
export class VehicleChoices {
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);

  readonly providers = ['Idea', 'Airtel', 'Vodafone', 'Bsnl'];
  readonly manufacturers = serverResource(() => this.preferences.choices('manufactures'), []);
  readonly models = serverResource(() => this.preferences.choices('dealerModel'), []);
  readonly vehicleTypes = choicesResource(() => {
    const { companyId, userId } = this.session.user();
    return get('/device/assettype', { companyId, userId });
  });
  readonly managers = fleetManagers(() => this.session.user().companyId);
  readonly operators = companyOperators();
}
