import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import type { Operator } from '../operatorform/operator';

/** What the company can choose from for a vehicle. */
@Injectable()
export class ChoiceLists {
  private readonly preferences = inject(Preferences);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  readonly providers = ['Idea', 'Airtel', 'Vodafone', 'Bsnl'];
  readonly manufacturers = latest(() => this.preferences.words('manufactures'), []);
  readonly models = latest(() => this.preferences.words('dealerModel'), []);
  readonly vehicleTypes = latest(() => {
    const { companyId, userId } = this.session.user();
    return this.server.words(get('/device/assettype', { companyId, userId }));
  }, []);
  readonly managers = latest(
    () =>
      this.server
        .list<{ fleetManager: string }>(get('/user/fleetmanager', this.company()))
        .pipe(map(answer => answer && answer.map(({ fleetManager }) => fleetManager))),
    [],
  );
  readonly operators = latest(
    () => this.server.list<Operator>(post('/operator/operatorinfo', undefined, this.company())),
    [],
  );

  private company() {
    const { companyId } = this.session.user();
    return { companyId, branchId: companyId };
  }
}
