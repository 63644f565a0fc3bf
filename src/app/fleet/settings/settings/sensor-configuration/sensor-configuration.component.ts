import { Component, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { environment } from '@env/environment';
import { Answers } from '@app/blocks/answers';
import { LoadFailureComponent } from '@app/blocks/settings/load-failure.component';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { everyCompany, Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';

interface DeviceInput {
  /** The number by which the servers know it. */
  itemvalue: string;
  itemname: string;
}

interface WiredSensor {
  id: { io: number | string };
  ioname: string;
}

/** The live screens look for these names. */
const sensorNames = ['AirConditioner', 'Door Sensor', 'Seat Belt'];

/** Which sensor is wired to which input of the chosen vehicle's device. Every row is saved by itself. */
@Component({
  selector: 'app-sensor-configuration',
  imports: [IonButton, IonSelect, IonSelectOption, LoadFailureComponent, SettingGroupComponent],
  template: `
    <app-load-failure [of]="digitalValues" />
    <app-load-failure [of]="sensors" />
    <app-setting-group heading="Device inputs" note="Which sensor is wired to each input of the tracking device.">
      @for (item of digitalValues.value(); track item.itemvalue) {
        @let chosen = object()[$index];
        <div class="row">
          <ion-select
            interface="popover"
            placeholder="No sensor"
            labelPlacement="start"
            [label]="item.itemname"
            [disabled]="sensors.loading()"
            [value]="chosen"
            (ionChange)="selectbarChange($event.detail.value, $index)"
          >
            @for (name of namesFor(chosen); track name) {
              <ion-select-option [value]="name">{{ name }}</ion-select-option>
            }
          </ion-select>
          <ion-button size="small" fill="outline" [disabled]="!chosen" (click)="submit(chosen, item.itemvalue)">
            Save
          </ion-button>
        </div>
      }
    </app-setting-group>
  `,
  styles: `
    :host {
      display: block;
      max-width: 560px;
    }
    .row {
      display: flex;
      align-items: center;
      gap: 16px;
      padding: 4px 16px;
      border-top: 1px solid var(--line);
    }
    ion-select {
      --padding-start: 0;
      flex: 1;
    }
  `,
})
export class SensorConfigurationComponent {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly chosen = inject(ChosenVehicle);
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);

  protected readonly digitalValues = latest<DeviceInput[]>(
    () => this.preferences.read('SensorInputs', everyCompany),
    [],
  );

  protected readonly sensors = latest<WiredSensor[]>(() => {
    const vin = this.chosen.vin();
    const url = `${environment.serverUrl.web}/sensor/getsensors?vin=${encodeURIComponent(vin ?? '')}`;
    return vin && this.digitalValues.value().length ? this.ajax.ajaxGet(url) : undefined;
  }, []);

  /** The sensor's name in each row. */
  protected readonly object = linkedSignal(() =>
    this.digitalValues
      .value()
      .map(({ itemvalue }) => this.sensors.value().findLast(({ id }) => String(id.io) === String(itemvalue))?.ioname),
  );

  /** A name from elsewhere stays on offer where it is in use. */
  protected namesFor(chosen: string | undefined) {
    return chosen && !sensorNames.includes(chosen) ? [...sensorNames, chosen] : sensorNames;
  }

  protected selectbarChange(name: string, row: number) {
    this.object.update(names => names.with(row, name));
  }

  protected async submit(ioname: string | undefined, io: string) {
    const request = this.ajax.ajaxPostWithBody(`${environment.serverUrl.web}/sensor/addsensors`, {
      vin: this.chosen.vin(),
      min: 0,
      max: 1,
      io,
      ioname,
      lastUpdBy: this.session.text('userName'),
      unit: '0',
    });
    await this.answers.tell(request, { accepted: { when: () => true }, by: 'toast' });
  }
}
