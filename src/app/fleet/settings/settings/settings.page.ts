import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { Router } from '@angular/router';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { UnsavedPageChanges } from '@app/blocks/unsaved-page-changes';
import { PageComponent } from '@app/blocks/page/page.component';
import { AlertSettingsComponent } from './alert-settings/alert-settings.component';
import { GeneralSettingsComponent } from '@app/components/overall-settings/general-settings.component';
import { OverallSettingsComponent } from '@app/components/overall-settings/overall-settings.component';
import { GeneralSettings } from '@app/components/overall-settings/general-settings';
import { SensorConfigurationComponent } from './sensor-configuration/sensor-configuration.component';
import { TemperatureSettingsComponent } from './temperature-settings/temperature-settings.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { DeviceSettings } from './device-settings';

const sections = ['General', 'My account', 'Alerts', 'Temperature sensors', 'Device inputs'] as const;

type Section = (typeof sections)[number];

/** All settings of the company or of one vehicle, in sections. */
@Component({
  selector: 'app-settings',
  imports: [
    AlertSettingsComponent,
    ChoiceFieldComponent,
    GeneralSettingsComponent,
    OverallSettingsComponent,
    ModeSwitchComponent,
    NodataImageComponent,
    PageComponent,
    SensorConfigurationComponent,
    TemperatureSettingsComponent,
  ],
  templateUrl: './settings.page.html',
  styleUrl: './settings.page.css',
  providers: [{ provide: GeneralSettings, useClass: DeviceSettings }],
})
export class SettingsPage {
  protected readonly selectedVehicle = inject(SelectedVehicle);
  private readonly unsavedPageChanges = inject(UnsavedPageChanges);
  protected readonly router = inject(Router);
  protected readonly fleet = inject(LiveFleet);

  /** "All" for the company, "Vin" for the vehicle selected here or on the previous page. */
  readonly type = input.required<string>();

  protected readonly isCompany = computed(() => this.type() === 'All');
  /** The company has no "Device inputs", because each device is wired differently. */
  protected readonly sections = computed(() => (this.isCompany() ? sections.slice(0, -1) : sections));

  protected readonly opened = signal<Section>('General');
  protected readonly section = computed(() => (this.sections().includes(this.opened()) ? this.opened() : 'General'));

  /** The vehicle shown in the field. Reset if the user decides to stay with unsaved changes. */
  protected readonly vehicle = linkedSignal(this.selectedVehicle.record);
  protected readonly plateNoOf = (vehicle: LiveRecord) => vehicle.plateNo;

  constructor() {
    inject(FleetSnapshot).pollWhenSilent(() => !this.fleet.loaded());
  }

  protected async choose(vehicle: LiveRecord | undefined) {
    this.vehicle.set(vehicle);
    if (vehicle?.vin === this.selectedVehicle.vin() || (await this.unsavedPageChanges.confirmLeaving()))
      this.selectedVehicle.select(vehicle);
    else this.vehicle.set(this.selectedVehicle.record());
  }

  protected async open(section: Section) {
    if (await this.unsavedPageChanges.confirmLeaving()) this.opened.set(section);
  }
}
