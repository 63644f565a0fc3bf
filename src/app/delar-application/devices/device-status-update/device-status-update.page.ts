/*
 * Shows one of two tables, depending on the `stage` signal: a stage brings up the card table with
 * its IMEI search, and `undefined` brings up the replacements. Actions on a card share one path:
 * `createDeviceAction` wraps a change, passes it the row and the current stage, clears the
 * selection, and reloads the list if a success text comes back. Changing the tab searches for the
 * same IMEI at the new stage, or empties the card table if no IMEI was entered.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { genericTable } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Question, Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { createCardUploads } from '../../shared/cards/card-sheets';
import { activationStage, CardStage, cardStages, StagedDevice } from '../../shared/cards/card-stages';
import { CommentComponent } from '../../shared/cards/comment.component';
import { SimUpdateComponent } from '../../shared/cards/sim-update.component';
import { StatusUpdateComponent } from '../../shared/cards/status-update.component';
import { Replacement, replacementColumns } from '../../shared/cards/replacement';
import { BulkrequestdateUpdateComponent } from './bulkrequestdate-update.component';
import { validateStatusChange } from './card-status';
import { PasswordComponent } from './password.component';
import { RemoveImeiComponent } from './remove-imei.component';
import { RequestdateUpdateComponent } from './requestdate-update.component';

const replacementsTab = 'Replacements';

const removalQuestion: Question = { header: 'Update ', message: 'Do you want to Remove this IMEI?', okLabel: 'yes' };

const technoJacksQuestion: Question = {
  header: 'Confirm Message',
  message: 'Are you sure you want to update?',
  okLabel: 'Yes',
  cancelLabel: 'No',
};

/**
 * Lets the user look up a device's SIM card, at its activation or any renewal, and correct its data. The "Replacements"
 * tab lists devices that replaced others.
 */
@Component({
  selector: 'app-device-status-update',
  imports: [ListPage, ModeSwitchComponent, SearchComponent],
  template: `
    <app-list-page heading="Card status" [table]="table()" [(current)]="current">
      <ng-container ngProjectAs="[search]">
        <app-mode-switch label="Stage" [modes]="tabs" [mode]="tab()" (modeChange)="selectTab($event)" />
        @if (stage()) {
          <app-search [resource]="devices" />
        }
        <!-- Repeat the card's status and dates here, because their columns are far to the right in the table. -->
        @if (stage() && devices.value().length) {
          <span>{{ cardSummary() }}</span>
        }
      </ng-container>
    </app-list-page>
  `,
})
export class DeviceStatusUpdatePage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);

  /** The selected stage, or `undefined` on the "Replacements" tab. */
  protected readonly stage = signal<CardStage | undefined>(activationStage);
  /**
   * The mode switch works with names, not stage values. The names must therefore be unique and
   * differ from `replacementsTab`, or `selectTab` would pick the first stage that matches.
   */
  protected readonly tabs = [...cardStages.map(({ name }) => name), replacementsTab];
  /**
   * Derived from `stage`, so the two can't disagree. With `undefined`, no stage matches and the
   * last tab is the fallback.
   */
  protected readonly tab = computed(
    () => cardStages.find(({ stage }) => stage === this.stage())?.name ?? replacementsTab,
  );
  protected readonly current = signal<object | undefined>(undefined);

  protected readonly devices = searchResource<StagedDevice, 'imeino'>({
    fields: { imeino: { label: 'IMEI', kind: 'number', required: true } },
    // The stage is read when the request is built, so a search after a tab change asks for the new
    // stage. For a renewal, the stage's value is the number sent: stage 2 asks for `renewalno` 2.
    request: ({ imeino }) =>
      this.stage() === activationStage
        ? get('/esim/getDealerCARequest', { imeino })
        : get('/esim/getDealerRenewalRequest', { imeino, renewalno: this.stage() }),
    keepRowsUntil: 'searchStarts',
  });
  /**
   * Returns no request while a stage is selected. Like the other checks of `stage()` here, this
   * relies on no stage having a falsy value such as 0.
   */
  private readonly replacements = listResource<Replacement>(() =>
    this.stage() ? undefined : get('/esim/getReplacementDevice'),
  );

  /**
   * Safe to read only when there are rows, which the template checks first. With an empty list and
   * no selection, `[0]` would be `undefined` and the destructuring would throw.
   */
  protected readonly cardSummary = computed(() => {
    const selectedDevice = this.current() as StagedDevice | undefined;
    // Without a selection, this describes the first row, which is also the row that the device
    // actions then use.
    const { imei, cardactivationdate, cardenddate, cardstatus } = selectedDevice ?? this.devices.value()[0];
    if (!cardactivationdate) return `${imei}: not activated`;
    // Empty parts are dropped before joining, so no stray separators appear. An active card
    // without an end date gives "123: Active · activated 2026-01-01".
    const parts = [cardstatus, `activated ${cardactivationdate}`, cardenddate && `ends ${cardenddate}`];
    return `${imei}: ${parts.filter(Boolean).join(' · ')}`;
  });

  protected readonly table = computed(() => (this.stage() ? this.cardTable : this.replacementTable));
  private readonly replacementTable = genericTable<Replacement>({
    rows: this.replacements,
    columns: replacementColumns,
  });
  /**
   * The actions are built once, with the page. That's why their conditions and handlers are
   * functions that read the stage and the rows when called.
   */
  private readonly cardTable = genericTable<StagedDevice>({
    rows: this.devices,
    key: 'imei',
    prompt: 'Search for an IMEI to see its card at this stage.',
    columns: [
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'iccidno1', title: 'ICCID No 1' },
      { field: 'iccidno2', title: 'ICCID No 2' },
      { field: 'imei', title: 'IMEI No', rowHeader: true },
      { field: 'sim1', title: 'SIM 1' },
      { field: 'sim2', title: 'SIM 2' },
      { field: 'slotno', title: 'Slot No' },
      { field: 'validityperiod', title: 'Validity Requested' },
      { field: 'cardactivationdate', title: 'Card Activated Date', kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
      { field: 'cardstatus', title: 'Card Status' },
      { field: 'purcomment', title: 'Comment' },
    ],
    actions: [
      {
        ...this.createDeviceAction('Update status', device => this.updateStatus(device)),
        primary: true,
        cancelIfRowsChanged: true,
      },
      this.createDeviceAction('Comments', (device, stage) =>
        this.popups.open(CommentComponent, { value: device, nexttab: stage }),
      ),
      this.createDeviceAction('SIM numbers', device => this.popups.open(SimUpdateComponent, { value: device })),
      this.createDeviceAction('Request date', (device, stage) =>
        this.popups.open(RequestdateUpdateComponent, { value: device, selected: stage }),
      ),
      this.createDeviceAction('Date for an entire request', (_device, stage) =>
        this.popups.open(BulkrequestdateUpdateComponent, { selected: stage }),
      ),
      this.createDeviceAction('End date', (device, stage) =>
        this.popups.open(PasswordComponent, { value: device, selected: stage }),
      ),
      {
        ...this.createDeviceAction('Remove IMEI', (device, stage) => this.removeFromRequest(device, stage)),
        isDestructive: true,
        confirmation: removalQuestion,
      },
      {
        label: 'Update Techno Jacks',
        // The IMEI comes from the search field, not from a row, so this action needs no rows and
        // doesn't go through `createDeviceAction`.
        when: () => !!this.devices.entries.imeino,
        confirmation: technoJacksQuestion,
        run: () => this.updateTechnoJacks(),
      },
      ...cardStages.flatMap(({ stage }) =>
        createCardUploads(stage).map(upload => ({
          upload,
          // The uploads of every stage are in the list, and this condition narrows them to the
          // selected one. They need an empty table while the device actions need rows, so the two
          // groups are never available together.
          when: () => this.stage() === stage && !this.devices.value().length,
        })),
      ),
    ],
  });

  protected selectTab(tab: string) {
    // "Replacements" isn't the name of a stage, so it gives `undefined`, which is how `stage`
    // represents that tab.
    const stage = cardStages.find(({ name }) => name === tab)?.stage;
    // Must come before the search below, because the request reads the stage to choose its
    // endpoint.
    this.stage.set(stage);
    // The selected row belongs to the previous tab. If it stayed, `cardSummary` would go on
    // describing it.
    this.current.set(undefined);
    const canSearchAgain = !!stage && !!this.devices.entries.imeino;
    if (canSearchAgain) {
      this.devices.search();
      return;
    }
    // There's no full list to show, so this just clears the previous stage's rows. If they stayed, edits to them could
    // be saved under the new stage.
    this.devices.showFullList();
  }

  /**
   * Creates an action that runs on the selected device, or on the first one if none is selected. If `changeDevice`
   * returns a success text, we reload the list.
   */
  private createDeviceAction(
    label: string,
    changeDevice: (device: StagedDevice, stage: CardStage) => Promise<string | undefined>,
  ) {
    const onRow = async (device: StagedDevice) => {
      // The stage is defined here because `table` returns the card table only while one is
      // selected.
      const successText = await changeDevice(device, this.stage()!);
      // Runs after a cancelled change too, so the next action without a new selection falls back
      // to the first row.
      this.current.set(undefined);
      // No success text means that there's nothing to reload, or that the change has already dealt
      // with the list itself, as `removeFromRequest` does.
      if (successText) this.devices.reload();
    };
    return { label, refreshRowsFirst: true, when: () => !!this.devices.value().length, orFirstRow: true, onRow };
  }

  private async updateStatus(device: StagedDevice) {
    // A result with a refusal has no `questions`, hence the default.
    const { refusal, questions = [] } = validateStatusChange(device);
    if (refusal) {
      void this.dialogs.showAlert(refusal, 'error');
      return undefined;
    }
    // Asks one question at a time and stops at the first one that's declined. An activated card
    // with one SIM gets two: first about the SIM, then about the status.
    for (const question of questions) {
      if (!(await this.questions.ask(question))) return undefined;
    }
    // The popup's result travels back through `createDeviceAction`, which reloads the list if it's
    // a success text.
    return this.popups.open(StatusUpdateComponent, { statusupdate: device, nexttab: this.stage() });
  }

  /**
   * Removes a device from its request. We then clear the list instead of reloading it, because the search wouldn't find
   * the device any more.
   */
  private async removeFromRequest(device: StagedDevice, stage: CardStage) {
    const successText = await this.popups.open(RemoveImeiComponent, { value: device, selected: stage });
    if (successText) this.devices.showFullList();
    // Returns `undefined` even after a success, to keep `createDeviceAction` from reloading the
    // list that was just cleared.
    return undefined;
  }

  private async updateTechnoJacks() {
    const request = get('/esim/technocarddetailsupdate', { imei: this.devices.entries.imeino });
    const isUpdated = await this.serverActions.submit(request, {
      successResponse: 'Updated Successfully',
      skipRetryConfirmation: true,
    });
    // After a failed update, the search stays as it was.
    if (isUpdated) this.devices.clear();
  }
}
