import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  untracked,
} from '@angular/core';
import { disabled, form, hidden, readonly, required, validate } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { getColumnFields } from '@app/blocks/data-grid/column';
import { requireDateRange, upToToday } from '@app/blocks/form/days';
import { formParts } from '@app/blocks/form/form-parts';
import { mustBeNumber } from '@app/blocks/form/numbers';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { Popup } from '@app/blocks/popup/popup';
import { Popups } from '@app/blocks/popup/popups';
import { WeekOdometerComponent } from '@app/components/week-odometer/week-odometer.component';
import { Dialogs } from '@app/services/dialogs';
import { formatTime, parseDay, toIsoDate } from '@app/services/dates';
import { serverResource, mapResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { formatCount } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { get, serverUrl, buildReportRequest } from '@app/services/server/request';
import { warnAboutMissingKeys } from '@app/services/server/response-warnings';
import { logUnexpectedResponse, Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { onNewDay, today } from '@app/services/today';
import { getPresetRange, getPresets } from './preset-ranges';
import { ReportData, FieldName, Report } from './report';
import { LastReport } from './last-report';
import { buildReportBody, createDefaultParameters, parameterNames } from './report-request';
import { ReportResultComponent } from './result/report-result.component';

/** Represents the whole fleet, both in requests and as an option in the vehicle field. */
const wholeFleet = 'All';

/** Default bus route in school reports. If a school has no routes, this is the only option. */
const defaultRoute = 'BUS-Z';

/** The form for running a report. Phones open the result on a separate page, while desktops show it below the form. */
@Component({
  selector: 'app-vts-report-form',
  imports: [ChoiceFieldComponent, formParts, IonButton, NodataImageComponent, ReportResultComponent],
  templateUrl: './vts-report-form.component.html',
  styleUrl: './vts-report-form.component.css',
})
export class VtsReportFormComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly injector = inject(Injector);
  private readonly lastReport = inject(LastReport);
  private readonly popup = inject(Popup, { optional: true });
  private readonly popups = inject(Popups);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  readonly report = input.required<Report>();
  /** Plate number if the form is limited to one vehicle, otherwise the string "null". */
  readonly plateNo = input('null');
  readonly resultLoaded = output();

  protected readonly isPhone = phoneLayout.matches;
  protected readonly isSingleVehicle = computed(() => this.plateNo() !== 'null');
  protected readonly showsField = (name: FieldName) => this.report().fields.includes(name);

  /**
   * The vehicles to choose from, unless `haulierService` provides them: all those under warranty, or just the one in
   * `plateNo`. We read the fleet untracked, so that live messages don't rebuild the list.
   */
  protected readonly vehicles = computed(() => {
    const liveRecords = this.fleet.loaded() ? untracked(this.fleet.records) : [];
    if (!this.isSingleVehicle()) return liveRecords.filter(({ warrantyExpiry: isUnderWarranty }) => isUnderWarranty);
    // Check the selected vehicle too, because we know it even before the fleet has loaded.
    const records = [this.selectedVehicle.record(), ...liveRecords];
    const vehicle = records.find(record => record?.plateNo === this.plateNo());
    return vehicle ? [vehicle] : [];
  });
  protected readonly hiddenVehiclesHint = computed(() => {
    if (this.isSingleVehicle() || this.haulierService() || !this.fleet.loaded()) return '';
    const hiddenCount = untracked(this.fleet.records).length - this.vehicles().length;
    return hiddenCount ? `Left out: ${formatCount(hiddenCount, 'vehicle')} whose warranty has ended` : '';
  });
  protected readonly isLoadingVehicles = computed(
    () => !this.haulierService() && !this.vehicles().length && !this.fleet.loaded(),
  );

  /** The report's `haulierRecords` service. `undefined` if the form uses the live fleet instead. */
  private readonly haulierService = computed(() => {
    const { haulierRecords } = this.report();
    return haulierRecords && !this.isSingleVehicle() ? this.injector.get(haulierRecords) : undefined;
  });
  private readonly haulierPlateNumbers = serverResource(() => this.haulierService()?.loadPlateNumbers(), []);
  private readonly haulierChoices = mapResource(this.haulierPlateNumbers, plateNumbers => [
    wholeFleet,
    ...plateNumbers,
  ]);
  protected readonly plateNoChoices = computed(() =>
    this.haulierService() ? this.haulierChoices : this.vehicles().map(({ plateNo }) => plateNo),
  );

  /**
   * Plate number of the vehicle that the form is limited to. Empty if there's no such limit, or until the vehicle has
   * loaded.
   */
  private readonly singlePlateNo = computed(() => (this.isSingleVehicle() ? (this.vehicles()[0]?.plateNo ?? '') : ''));
  /**
   * VIN of the vehicle that the form is limited to, because several vehicles may have no plate number. `undefined` if
   * there's no such limit, or until the vehicle has loaded.
   */
  private readonly singleVin = computed(() => (this.isSingleVehicle() ? this.vehicles()[0]?.vin : undefined));

  /** Returns the current time for the vehicle selected in the form. */
  private readonly getNow = () => this.getTimeAt(this.formValue().plateNo);
  private readonly currentDay = computed(() => {
    // Read this signal so that we recompute the day at midnight.
    today();
    return toIsoDate(this.getNow());
  });
  protected readonly presets = computed(() =>
    getPresets(parseDay(this.currentDay()), { pastDaysOnly: this.report().coversPastDaysOnly }),
  );
  private readonly formValue = linkedSignal({
    source: () => ({ report: this.report(), plateNo: this.getDefaultPlateNo() }),
    computation: ({ plateNo }) => ({
      ...createDefaultParameters(this.getTimeAt(plateNo)),
      plateNo,
      dateRange: 'customRange',
    }),
  });
  protected readonly fields = form(
    this.formValue,
    fields => {
      required(fields.dateRange);
      for (const name of parameterNames) {
        const isOptional = name === 'tripname';
        if (!isOptional) required(fields[name]);
        hidden(fields[name], () => !this.showsField(name));
      }
      required(fields.plateNo, { message: 'Please select the vehicle' });
      hidden(fields.plateNo, () => !this.isSingleVehicle() && !this.showsField('plateNo'));
      readonly(fields.plateNo, () => this.isSingleVehicle());
      const excludesToday = () => !!this.report().coversPastDaysOnly;
      for (const day of [fields.fromDate, fields.toDate]) {
        disabled(day, ({ valueOf }) => valueOf(fields.dateRange) !== 'customRange');
        upToToday(day, { excludesToday, getToday: this.getNow });
      }
      requireDateRange(fields.fromDate, fields.toDate);
      validate(fields.toTime, ({ value, valueOf }) => {
        const isSameDay = valueOf(fields.fromDate) === valueOf(fields.toDate);
        const endsBeforeStart = isSameDay && value() < valueOf(fields.fromTime);
        return endsBeforeStart ? { kind: 'time', message: 'The end time is before the start time' } : undefined;
      });
      mustBeNumber(fields.speed);
      validate(fields.speed, ({ value }) =>
        Number(value()) <= 100 ? undefined : { kind: 'speed', message: 'Please enter 100 or less' },
      );
    },
    { submission: { action: () => this.onsubmit() } },
  );

  protected readonly routeNames = serverResource<string[]>(() => {
    const { companyId } = this.session.user();
    if (!this.showsField('routetype')) return undefined;
    const request = get('/routetrip/getRoutename', { compId: companyId, branchId: companyId });
    const addDefaultRoute = (names: string[] | null) => (names?.length === 0 ? [defaultRoute] : names);
    return this.server.loadChoices(request).pipe(map(addDefaultRoute));
  }, []);

  protected readonly trips = serverResource<string[]>(() => {
    const plateNo = this.fields.plateNo().value();
    if (!this.showsField('tripname') || !plateNo || plateNo === wholeFleet) return undefined;
    return this.haulierService()?.loadTripNames(plateNo) ?? this.loadTripNames(plateNo);
  }, []);
  protected readonly tripHint = computed(() => {
    if (this.fields.plateNo().value() === wholeFleet) return 'Choose a single vehicle to see its trips.';
    return this.trips.loaded() && !this.trips.value().length ? 'No Trip Found' : '';
  });

  /**
   * The result shown below the form. Cleared when the user submits the form or switches to another report, and when the
   * form is limited to another vehicle. Selecting a vehicle in the form itself doesn't clear it.
   */
  protected readonly result = linkedSignal<unknown, { report: Report; data: ReportData } | undefined>({
    source: () => [this.report(), this.plateNo(), this.singleVin()],
    computation: () => undefined,
  });

  constructor() {
    inject(FleetSnapshot).pollWhenSilent(this.isLoadingVehicles);
    // Hide validation errors left over from the previous report or vehicle.
    effect(() => {
      this.report();
      this.singlePlateNo();
      untracked(() => this.fields().reset());
    });
    // Preselect the default bus route once the routes have loaded. The form resets when `singlePlateNo` changes, so
    // read it here to select the route again.
    effect(() => {
      this.singlePlateNo();
      const isOffered = this.routeNames.value().includes(defaultRoute);
      if (isOffered) untracked(() => this.fields.routetype().value.set(defaultRoute));
    });
    // If a result is on screen at midnight, keep its dates. They no longer match a preset such as "Yesterday", so
    // switch to "Custom".
    onNewDay(() => {
      if (this.result()) this.formValue.update(formValue => ({ ...formValue, dateRange: 'customRange' }));
    });
    effect(() => {
      this.currentDay();
      untracked(() => this.updatePresetDays());
    });
    effect(() => {
      this.fields.plateNo().value();
      untracked(() => this.adjustEndTime());
    });
  }

  /**
   * Updates the dates of a preset such as "Yesterday" when the current day changes, either at midnight or because the
   * user has selected another vehicle, for example one in a different time zone.
   */
  private updatePresetDays() {
    const { dateRange, fromTime, toTime } = this.formValue();
    if (dateRange === 'customRange') return;
    const isOffered = this.presets().some(({ name }) => name === dateRange);
    this.selectPreset(isOffered ? dateRange : 'customRange');
    // Restore the times, because the user may have changed them.
    this.formValue.update(formValue => ({ ...formValue, fromTime, toTime }));
  }

  private loadTripNames(plateNo: string) {
    const query = { companyid: this.session.user().companyId, vin: this.findVehicle(plateNo)?.vin };
    return this.server.loadChoicesByKey(get(serverUrl('fmsUrl', '/trip/getFmsReportTrip'), query), 'tripname');
  }

  private getDefaultPlateNo() {
    const defaultChoice = this.haulierService() ? wholeFleet : '';
    return this.singlePlateNo() || defaultChoice;
  }

  /**
   * Returns the current time for a vehicle. This may be ahead of the browser's clock, for example because of time
   * zones.
   */
  private getTimeAt(plateNo: string) {
    return untracked(() => this.fleet.getVehicleTime(this.findVehicle(plateNo)?.vin));
  }

  private findVehicle(plateNo: string) {
    return this.vehicles().find(vehicle => vehicle.plateNo === plateNo);
  }

  protected selectPreset(dateRange: string) {
    const range = getPresetRange(dateRange, this.getNow(), { pastDaysOnly: this.report().coversPastDaysOnly });
    this.formValue.update(formValue => ({ ...formValue, dateRange, ...range }));
  }

  /**
   * Sets the end time of a custom range: 23:59:59 if the range ends on a past day, otherwise the current time. Does
   * nothing if the user has already entered a time.
   */
  protected adjustEndTime() {
    const { dateRange, toDate, toTime } = this.fields;
    const isCustomRange = dateRange().value() === 'customRange';
    // An incomplete time is a parse error and doesn't make the field dirty.
    const hasUserEnteredTime = toTime().dirty() || !!toTime().getError('parse');
    if (!isCustomRange || hasUserEnteredTime || !toDate().value()) return;
    const now = this.getNow();
    const isPastDay = toDate().value() < toIsoDate(now);
    toTime().value.set(isPastDay ? '23:59:59' : formatTime(now));
  }

  protected async tesqalOdometer() {
    const [vehicle] = this.vehicles();
    if (!vehicle) return this.dialogs.presentToast('Please select the vehicle');
    await this.popup?.close();
    await this.popups.open(WeekOdometerComponent, { vin: vehicle.vin });
  }

  /** Loads the report and shows its result. */
  private async onsubmit() {
    // The form may have been open for hours, for example because it's still showing an earlier result.
    this.adjustEndTime();
    // Read the inputs now, because they may change while the report loads.
    const report = this.report();
    const plateNoOfPage = this.plateNo();
    const { plateNo: selectedPlateNo, dateRange: _, ...parameters } = this.formValue();
    const vin = this.getVinForRequest(selectedPlateNo);
    if (!vin) return this.dialogs.presentToast('Please select the vehicle');
    this.result.set(undefined);
    const request = buildReportRequest(report.path, {
      ...buildReportBody(report, vin, parameters),
      ...this.session.user(),
    });
    const { value: response } = await this.serverActions.withLoader(this.server.send(request));
    if (this.destroyRef.destroyed) return;
    if (response === undefined) return this.dialogs.presentNoResponse();

    const data = report.parse(response);
    if (!data) logUnexpectedResponse(request, response, 'the rows of the report');
    if (!data?.rows.length) return this.dialogs.presentToast('No data available');
    warnAboutMissingKeys(data.rows, getColumnFields(data.columns));
    this.lastReport.save(plateNoOfPage, report, response, data);
    await this.showResult(report, data);
  }

  private async showResult(report: Report, data: ReportData) {
    this.resultLoaded.emit();
    if (!this.isPhone) {
      this.result.set({ report, data });
      return;
    }
    await this.popup?.close();
    await this.router.navigateByUrl(`${this.router.url}/${report.route}`);
  }

  /** Returns `undefined` if the report needs a vehicle and none is selected. */
  private getVinForRequest(plateNo: string) {
    const needsVehicle = this.isSingleVehicle() || this.showsField('plateNo');
    if (!needsVehicle) return wholeFleet;
    // For vehicles from the haulier service, send the plate number instead of the VIN.
    return this.haulierService() ? plateNo : this.findVehicle(plateNo)?.vin;
  }
}
