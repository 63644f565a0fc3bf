import { Component, computed, inject, signal } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { genericTable } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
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
import { statusChange } from './card-status';
import { PasswordComponent } from './password.component';
import { RemoveImeiComponent } from './remove-imei.component';
import { RequestdateUpdateComponent } from './requestdate-update.component';

/** Shows a device's card at its activation and at each renewal, and lets the user correct its data. */
@Component({
  selector: 'app-device-status-update',
  imports: [ListPage, ModeSwitchComponent, SearchComponent],
  template: `
    <app-list-page heading="Card status" [table]="table()" [(current)]="current">
      <ng-container ngProjectAs="[search]">
        <app-mode-switch label="Stage" [modes]="tabs" [mode]="tab()" (modeChange)="choose($event)" />
        @if (stage()) {
          <app-search [resource]="devices" />
        }
        <!-- Repeats the dates and the status of the card, because their columns are far to the right in the list. -->
        @if (stage() && devices.value().length) {
          <span>{{ summary() }}</span>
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

  protected readonly tabs = [...cardStages.map(({ name }) => name), 'Replacements'];
  protected readonly tab = computed(() => this.tabs.at(cardStages.findIndex(({ stage }) => stage === this.stage()))!);
  /** The selected stage, or `undefined` while the replacements are shown. */
  protected readonly stage = signal<CardStage | undefined>(activationStage);
  protected readonly current = signal<object | undefined>(undefined);

  protected readonly devices = searchResource<StagedDevice, 'imeino'>({
    fields: { imeino: { label: 'IMEI', kind: 'number', required: true } },
    request: ({ imeino }) =>
      this.stage() === activationStage
        ? get('/esim/getDealerCARequest', { imeino })
        : get('/esim/getDealerRenewalRequest', { imeino, renewalno: this.stage() }),
    clearRowsOn: 'start',
  });
  private readonly replacements = listResource<Replacement>(() =>
    this.stage() ? undefined : get('/esim/getReplacementDevice'),
  );

  protected readonly summary = computed(() => {
    const device = (this.current() as StagedDevice | undefined) ?? this.devices.value()[0];
    const { imei, cardactivationdate, cardenddate, cardstatus } = device;
    if (!cardactivationdate) return `${imei}: not activated`;
    const days = [`activated ${cardactivationdate}`, cardenddate && `ends ${cardenddate}`];
    return `${imei}: ${[cardstatus, ...days].filter(Boolean).join(' · ')}`;
  });

  protected readonly table = computed(() => (this.stage() ? this.cards : this.replaced));
  private readonly replaced = genericTable<Replacement>({ rows: this.replacements, columns: replacementColumns });
  private readonly cards = genericTable<StagedDevice>({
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
        ...this.onDevice('Update status', device => this.updateStatus(device)),
        primary: true,
        requiresUnchangedRows: true,
      },
      this.onDevice('Comments', value => this.popups.open(CommentComponent, { value, nexttab: this.stage() })),
      this.onDevice('SIM numbers', value => this.popups.open(SimUpdateComponent, { value })),
      this.onDevice('Request date', (value, selected) =>
        this.popups.open(RequestdateUpdateComponent, { value, selected }),
      ),
      this.onDevice('Date for an entire request', (_, selected) =>
        this.popups.open(BulkrequestdateUpdateComponent, { selected }),
      ),
      this.onDevice('End date', (value, selected) => this.popups.open(PasswordComponent, { value, selected })),
      {
        ...this.onDevice('Remove IMEI', (value, selected) => this.remove(value, selected)),
        isDestructive: true,
        confirmation: { header: 'Update ', message: 'Do you want to Remove this IMEI?', ok: 'yes' },
      },
      {
        label: 'Update Techno Jacks',
        when: () => !!this.devices.entries.imeino,
        confirmation: {
          header: 'Confirm Message',
          message: 'Are you sure you want to update?',
          ok: 'Yes',
          cancel: 'No',
        },
        run: () => this.updateTechnoJacks(),
      },
      ...cardStages.flatMap(({ stage }) =>
        createCardUploads(stage).map(upload => ({
          upload,
          when: () => this.stage() === stage && !this.devices.value().length,
        })),
      ),
    ],
  });

  protected choose(tab: string) {
    this.stage.set(cardStages[this.tabs.indexOf(tab)]?.stage);
    this.current.set(undefined);
    if (this.stage() && this.devices.entries.imeino) this.devices.search();
    // Remove the rows of the previous stage. Otherwise changes to them would be saved for the new stage.
    else this.devices.showFullList();
  }

  /**
   * Creates an action for the selected device, or for the first one if none is selected. If `act` returns a text,
   * something has changed and the list is reloaded.
   */
  private onDevice(label: string, act: (device: StagedDevice, stage: CardStage) => Promise<string | undefined>) {
    const onRow = async (device: StagedDevice) => {
      const change = await act(device, this.stage()!);
      this.current.set(undefined);
      if (change) this.devices.reload();
    };
    return { label, edits: true, when: () => !!this.devices.value().length, orFirstRow: true, onRow };
  }

  private async updateStatus(statusupdate: StagedDevice) {
    const { refusal, questions = [] } = statusChange(statusupdate);
    if (refusal) return void this.dialogs.showConfirm(refusal, 'refusal');
    for (const question of questions) if (!(await this.questions.ask(question))) return undefined;
    return this.popups.open(StatusUpdateComponent, { statusupdate, nexttab: this.stage() });
  }

  /** Removes a device from its request, then clears the list, because a search would no longer find the device. */
  private async remove(value: StagedDevice, selected: CardStage) {
    if (await this.popups.open(RemoveImeiComponent, { value, selected })) this.devices.showFullList();
    return undefined;
  }

  private async updateTechnoJacks() {
    const request = get('/esim/technocarddetailsupdate', { imei: this.devices.entries.imeino });
    if (await this.serverActions.submit(request, { successResponse: 'Updated Successfully', retryWithoutAsking: true }))
      this.devices.clear();
  }
}
