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
import { dateRange, upToToday } from '@app/blocks/form/days';
import { formParts } from '@app/blocks/form/form-parts';
import { mustBeNumber } from '@app/blocks/form/numbers';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { Popup } from '@app/blocks/popup/popup';
import { Popups } from '@app/blocks/popup/popups';
import { WeekOdometerComponent } from '@app/components/week-odometer/week-odometer.component';
import { Dialogs } from '@app/services/dialogs';
import { formatTime, parseDay, isoDate } from '@app/services/dates';
import { serverResource, mapResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { formatCount } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { get, serverUrl, reportRequest as reportRequest } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { onNewDay, today } from '@app/services/today';
import { getPresetRange, getPresets } from './preset-ranges';
import { ReportData, FieldName, Report } from './report';
import { LastReport } from './report-answers';
import { buildReportBody, createDefaultParameters, getParameterNames } from './report-request';
import { ReportResultComponent } from './result/report-result.component';

/** The whole fleet, in requests and among the choices. */
const all = 'All';

/** The route that reports of a school begin with, where it has this one or none at all. */
const usualRoute = 'BUS-Z';

/** Asks for a report. Phones show it on a page of its own, all others beneath the fields. */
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
  private readonly kept = inject(LastReport);
  private readonly popup = inject(Popup, { optional: true });
  private readonly popups = inject(Popups);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  readonly report = input.required<Report>();
  /** "null" for the whole fleet. */
  readonly plateNo = input('null');
  readonly answered = output();

  protected readonly isPhone = phoneLayout.matches;
  protected readonly isOfOne = computed(() => this.plateNo() !== 'null');
  protected readonly shows = (name: FieldName) => this.report().fields.includes(name);

  /**
   * The fleet as it was when the form was opened: the field need not follow every report of a vehicle. Another vehicle
   * than the one that the form is about may have been chosen last.
   */
  protected readonly vehicles = computed(() => {
    const fleet = this.fleet.loaded() ? untracked(this.fleet.records) : [];
    if (!this.isOfOne()) return fleet.filter(({ warrantyExpiry }) => warrantyExpiry);
    const own = [this.selectedVehicle.record(), ...fleet].find(vehicle => vehicle?.plateNo === this.plateNo());
    return own ? [own] : [];
  });
  protected readonly leftOut = computed(() => {
    if (this.isOfOne() || this.books() || !this.fleet.loaded()) return '';
    const count = untracked(this.fleet.records).length - this.vehicles().length;
    return count ? `Left out: ${formatCount(count, 'vehicle')} whose warranty has ended` : '';
  });
  protected readonly isWaiting = computed(() => !this.books() && !this.vehicles().length && !this.fleet.loaded());

  private readonly books = computed(() => {
    const { books } = this.report();
    return books && !this.isOfOne() ? this.injector.get(books) : undefined;
  });
  private readonly booked = serverResource(() => this.books()?.vehicles(), []);
  private readonly allBooked = mapResource(this.booked, plates => [all, ...plates]);
  protected readonly plates = computed(() =>
    this.books() ? this.allBooked : this.vehicles().map(({ plateNo }) => plateNo),
  );

  private readonly ownPlate = computed(() => (this.isOfOne() ? (this.vehicles()[0]?.plateNo ?? '') : ''));

  /** For a vehicle that is chosen here too. */
  private readonly now = () => this.nowFor(this.typed().plateNo);
  private readonly day = computed(() => (today(), isoDate(this.now())));
  protected readonly presets = computed(() => getPresets(parseDay(this.day()), this.report().isOfPast));
  private readonly typed = linkedSignal({
    source: () => ({ report: this.report(), plateNo: this.ownPlate() || (this.books() ? all : '') }),
    computation: ({ plateNo }) => ({ ...createDefaultParameters(this.nowFor(plateNo)), plateNo, dateRange: 'customRange' }),
  });
  protected readonly entries = form(
    this.typed,
    entries => {
      required(entries.dateRange);
      for (const name of getParameterNames(createDefaultParameters(new Date()))) {
        if (name !== 'tripname') required(entries[name]);
        hidden(entries[name], () => !this.shows(name));
      }
      required(entries.plateNo, { message: 'Please select the vehicle' });
      hidden(entries.plateNo, () => !this.isOfOne() && !this.shows('plateNo'));
      readonly(entries.plateNo, () => this.isOfOne());
      for (const day of [entries.fromDate, entries.toDate]) {
        disabled(day, ({ valueOf }) => valueOf(entries.dateRange) !== 'customRange');
        upToToday(day, () => !!this.report().isOfPast, this.now);
      }
      dateRange(entries.fromDate, entries.toDate);
      validate(entries.toTime, ({ value, valueOf }) =>
        valueOf(entries.fromDate) === valueOf(entries.toDate) && value() < valueOf(entries.fromTime)
          ? { kind: 'time', message: 'The end time is before the start time' }
          : undefined,
      );
      mustBeNumber(entries.speed);
      validate(entries.speed, ({ value }) =>
        Number(value()) <= 100 ? undefined : { kind: 'speed', message: 'Please enter 100 or less' },
      );
    },
    { submission: { action: () => this.onsubmit() } },
  );

  protected readonly routeNames = serverResource<string[]>(() => {
    const { companyId } = this.session.user();
    const request = get('/routetrip/getRoutename', { compId: companyId, branchId: companyId });
    if (!this.shows('routetype')) return undefined;
    return this.server.choices(request).pipe(map(names => (names?.length === 0 ? [usualRoute] : names)));
  }, []);

  protected readonly trips = serverResource<string[]>(() => {
    const plateNo = this.entries.plateNo().value();
    if (!this.shows('tripname') || !plateNo || plateNo === all) return undefined;
    return this.books()?.trips(plateNo) ?? this.tripsOf(plateNo);
  }, []);
  protected readonly tripHint = computed(() => {
    if (this.entries.plateNo().value() === all) return 'Choose a single vehicle to see its trips.';
    return this.trips.loaded() && !this.trips.value().length ? 'No Trip Found' : '';
  });

  protected readonly result = linkedSignal<unknown, { report: Report; answer: ReportData } | undefined>({
    source: () => [this.report(), this.plateNo()],
    computation: () => undefined,
  });

  constructor() {
    inject(FleetSnapshot).pollWhenSilent(this.isWaiting);
    // What was missing for another report is no complaint about this one.
    effect(() => void (this.report(), this.ownPlate(), untracked(() => this.entries().reset())));
    effect(() => {
      // For another vehicle the form begins anew.
      this.ownPlate();
      const isOffered = this.routeNames.value().includes(usualRoute);
      if (isOffered) untracked(() => this.entries.routetype().value.set(usualRoute));
    });
    // The days of a report in sight stay, and are no longer what they were called.
    onNewDay(() => this.result() && this.typed.update(typed => ({ ...typed, dateRange: 'customRange' })));
    effect(() => void (this.day(), untracked(() => this.goOn())));
    effect(() => void (this.entries.plateNo().value(), untracked(() => this.endDay())));
  }

  /** A range with a name goes on with the new day, and with a vehicle that has another one. */
  private goOn() {
    const { dateRange, fromTime, toTime } = this.typed();
    if (dateRange === 'customRange') return;
    const isOffered = this.presets().some(([preset]) => preset === dateRange);
    this.choosePreset(isOffered ? dateRange : 'customRange');
    this.typed.update(typed => ({ ...typed, fromTime, toTime }));
  }

  private tripsOf(plateNo: string) {
    const query = { companyid: this.session.user().companyId, vin: this.withPlate(plateNo)?.vin };
    return this.server.choicesByKey(get(serverUrl('fmsUrl', '/trip/getFmsReportTrip'), query), 'tripname');
  }

  private nowFor(plateNo: string) {
    return untracked(() => this.fleet.now(this.withPlate(plateNo)?.vin));
  }

  private withPlate(plateNo: string) {
    return this.vehicles().find(vehicle => vehicle.plateNo === plateNo);
  }

  protected choosePreset(dateRange: string) {
    const range = getPresetRange(dateRange, this.now(), this.report().isOfPast);
    this.typed.update(typed => ({ ...typed, dateRange, ...range }));
  }

  /** A day that is over counts to its end, and today up to now, unless somebody has named a time. */
  protected endDay() {
    const { dateRange, toDate, toTime } = this.entries;
    if (dateRange().value() !== 'customRange' || toTime().dirty() || !toDate().value()) return;
    const now = this.now();
    toTime().value.set(toDate().value() < isoDate(now) ? '23:59:59' : formatTime(now));
  }

  protected async tesqalOdometer() {
    const [vehicle] = this.vehicles();
    if (!vehicle) return this.dialogs.presentToast('Please select the vehicle');
    await this.popup?.close();
    await this.popups.open(WeekOdometerComponent, { vin: vehicle.vin });
  }

  private async onsubmit() {
    const [report, address] = [this.report(), this.plateNo()];
    const { plateNo, dateRange: _, ...entries } = this.typed();
    const vin = this.books()
      ? plateNo
      : (this.withPlate(plateNo)?.vin ?? (this.isOfOne() || this.shows('plateNo') ? undefined : all));
    if (!vin) return this.dialogs.presentToast('Please select the vehicle');
    this.result.set(undefined);
    const request = reportRequest(report.path, { ...buildReportBody(report, vin, entries), ...this.session.user() });
    const { value } = await this.serverActions.withLoader(this.server.reply(request));
    if (this.destroyRef.destroyed) return;
    if (value === undefined) return this.dialogs.presentNoResponse();

    const answer = report.parse(value);
    if (!answer?.rows.length) return this.dialogs.presentToast('No data available');
    this.kept.save(address, report, value, answer);
    this.answered.emit();
    if (!this.isPhone) return this.result.set({ report, answer });
    await this.popup?.close();
    await this.router.navigateByUrl(`${this.router.url}/${report.route}`);
  }
}
