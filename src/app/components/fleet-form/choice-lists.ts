import { computed, inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import type { Operator } from '../operatorform/operator';
import type { VehicleEntry } from './vehicle-entry';

/** What the company can choose from for a vehicle. */
@Injectable()
export class ChoiceLists {
  private readonly preferences = inject(Preferences);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly manufacturers = latest(() => this.preferences.words('manufactures'), []);
  private readonly models = latest(() => this.preferences.words('dealerModel'), []);
  private readonly vehicleTypes = latest(() => {
    const [companyId, userId] = [this.session.text('corpId'), this.session.text('userName')];
    return this.server.words(get('/device/assettype', { companyId, userId }));
  }, []);
  private readonly managers = latest(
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

  private readonly all = [this.manufacturers, this.models, this.vehicleTypes, this.managers, this.operators];
  readonly missing = computed(() => this.all.filter(list => list.failed()));

  /** A field offers what it holds already too, even where its list lacks it. */
  offeredTo({ manufacturer, model, provider, vehicleType }: VehicleEntry, managers: string[]) {
    return {
      manufacturers: offer(this.manufacturers.value(), manufacturer),
      models: offer(this.models.value(), model),
      providers: offer(['Idea', 'Airtel', 'Vodafone', 'Bsnl'], provider),
      vehicleTypes: offer(this.vehicleTypes.value(), vehicleType),
      managers: offer(this.managers.value(), ...managers),
      operators: this.operators.value(),
    };
  }

  private company() {
    const companyId = this.session.text('corpId');
    return { companyId, branchId: companyId };
  }
}

const offer = (list: string[], ...held: string[]) => [...new Set([...list, ...held.filter(Boolean)])];
