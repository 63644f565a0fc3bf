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

const allSections = ['General', 'My account', 'Alerts', 'Temperature sensors', 'Device inputs'] as const;

type Section = (typeof allSections)[number];

/** Settings, grouped into sections. Some of them can be changed either for all vehicles or for just one. */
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

  /** "All" for the whole company, or "Vin" for the selected vehicle, which may have been selected on another page. */
  readonly type = input.required<string>();

  protected readonly isForAllVehicles = computed(() => this.type() === 'All');
  /** There's no "Device inputs" section for the whole company, because each device may be wired differently. */
  protected readonly availableSections = computed<readonly Section[]>(() =>
    this.isForAllVehicles() ? allSections.filter(section => section !== 'Device inputs') : allSections,
  );

  private readonly selectedSection = signal<Section>('General');
  protected readonly shownSection = computed(() =>
    this.availableSections().includes(this.selectedSection()) ? this.selectedSection() : 'General',
  );

  /**
   * The vehicle shown in the "Vehicle" field. Reverts to the selected vehicle if the user decides not to discard
   * unsaved changes.
   */
  protected readonly shownVehicle = linkedSignal(this.selectedVehicle.record);
  protected readonly getPlateNumber = (vehicle: LiveRecord) => vehicle.plateNo;

  constructor() {
    inject(FleetSnapshot).pollWhenSilent(() => !this.fleet.loaded());
  }

  protected async selectVehicle(vehicle: LiveRecord | undefined) {
    this.shownVehicle.set(vehicle);
    const isSameVehicle = vehicle?.vin === this.selectedVehicle.vin();
    const canChange = isSameVehicle || (await this.unsavedPageChanges.confirmLeaving());
    if (canChange) this.selectedVehicle.select(vehicle);
    else this.shownVehicle.set(this.selectedVehicle.record());
  }

  protected async openSection(section: Section) {
    if (await this.unsavedPageChanges.confirmLeaving()) this.selectedSection.set(section);
  }
}
