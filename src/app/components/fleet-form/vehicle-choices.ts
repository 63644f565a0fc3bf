import { inject, Injectable } from '@angular/core';
import { serverResource, choicesResource } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { fleetManagersResource } from '../vehicle-registration/vehicle-registration';
import { operatorsResource } from '../operatorform/operator-table';

@Injectable()
export class VehicleChoices {
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);

  readonly providers = ['Idea', 'Airtel', 'Vodafone', 'Bsnl'];
  readonly manufacturers = serverResource(() => this.preferences.loadChoices('manufactures'), []);
  readonly models = serverResource(() => this.preferences.loadChoices('dealerModel'), []);
  readonly vehicleTypes = choicesResource(() => {
    const { companyId, userId } = this.session.user();
    return get('/device/assettype', { companyId, userId });
  });
  readonly managers = fleetManagersResource(() => this.session.user().companyId);
  readonly operators = operatorsResource();
}
