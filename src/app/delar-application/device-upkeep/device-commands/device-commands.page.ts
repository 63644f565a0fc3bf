import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, listResource, mapResource } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get, serverUrl, post, toPathSegments } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { environment } from '@env/environment';
import { DealerLists, getCompanyLabel, ListedCompany } from '../../shared/dealers/dealer-lists';

export interface CommandedVehicle {
  imei: string;
  /** The device's manufacturer, despite the name. */
  devicetype: string;
  model: string;
  plateNo?: string;
}

interface Command {
  name: string;
  /** The command text that's sent to the device. */
  type: string;
}

/** Extra option in the command list that lets users type in their own command. */
const otherCommand: Command = { name: 'Other command', type: 'other' };

/** Sends a command to the device in a customer's vehicle. */
@Component({
  selector: 'app-device-commands',
  imports: [ChoiceFieldComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" back="/tabs-login/new-dashboard" heading="Device commands">
      <form class="panel" (submit)="$event.preventDefault(); sendCommand()">
        <app-field-group heading="Command">
          <app-choice-field
            label="Company"
            [choices]="companies"
            [textOf]="getCompanyLabel"
            [formField]="companyField"
          />
          @if (company()) {
            <app-choice-field
              label="Vehicle"
              [choices]="vehicles"
              [textOf]="getVehicleLabel"
              [dependsOn]="companyField"
              [formField]="vehicleField"
            />
          }
          @if (vehicle()) {
            <app-choice-field
              label="Command"
              [choices]="commands"
              [textOf]="getCommandLabel"
              [formField]="commandField"
            />
          }
          @if (isOtherCommand()) {
            <app-field label="Command text">
              <input #textField autocomplete="off" [value]="typedText()" (input)="typedText.set(textField.value)" />
              <ion-button class="tool" fill="outline" (click)="clearMsgBox()">Clear</ion-button>
            </app-field>
          }
        </app-field-group>
        <footer><ion-button type="submit">Send</ion-button></footer>
      </form>
    </app-page>
  `,
})
export class DeviceCommandsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  private readonly preferences = inject(Preferences);
  private readonly dealer = inject(DealerSession).dealer;

  private readonly commandsByModel = serverResource<Record<string, Command[] | undefined>>(
    () => this.preferences.loadRecord('commands', this.dealer.companyId),
    {},
  );
  protected readonly companies = serverResource(() => this.lists.loadCompanies(), []);
  protected readonly company = signal<ListedCompany | undefined>(undefined);

  protected readonly vehicles = listResource<CommandedVehicle>(() => {
    const companyid = this.company()?.companyId;
    if (companyid === undefined) return undefined;
    const companyFilter = JSON.stringify({ companyid });
    return get(`/api/vts/superadmin/company/assets${toPathSegments(companyFilter)}`);
  });
  // Reset the selection when the company changes, so that no command reaches the wrong vehicle.
  protected readonly vehicle = linkedSignal<ListedCompany | undefined, CommandedVehicle | undefined>({
    source: this.company,
    computation: () => undefined,
  });

  protected readonly commands = mapResource(this.commandsByModel, commandsByModel => [
    ...(commandsByModel[this.vehicle()?.model ?? ''] ?? []),
    otherCommand,
  ]);
  protected readonly command = linkedSignal<CommandedVehicle | undefined, Command | undefined>({
    source: this.vehicle,
    computation: () => undefined,
  });
  protected readonly companyField = form(this.company);
  protected readonly vehicleField = form(this.vehicle);
  protected readonly commandField = form(this.command);
  protected readonly isOtherCommand = computed(() => this.command()?.type === otherCommand.type);
  protected readonly typedText = linkedSignal({ source: this.vehicle, computation: () => '' });

  protected readonly getCompanyLabel = getCompanyLabel;
  protected readonly getVehicleLabel = ({ plateNo, imei }: CommandedVehicle) =>
    [plateNo, imei].filter(Boolean).join(' · ');
  protected readonly getCommandLabel = ({ name }: Command) => name;

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: () => this.isOtherCommand() && !!this.typedText() });
  }

  protected async sendCommand() {
    // A typed text that isn't one of the choices leaves the previous one selected.
    if ([this.companyField, this.vehicleField, this.commandField].some(field => field().invalid())) return;
    const vehicle = this.vehicle();
    const command = this.isOtherCommand() ? this.typedText() : this.command()?.type;
    if (!vehicle || !command?.trim()) return this.dialogs.presentToast('Enter the Commands');

    const request = post(serverUrl('Admin', '/api/device/command'), {
      // Some servers send the IMEI as a number.
      imeiNo: String(vehicle.imei),
      manufacturer: vehicle.devicetype,
      command,
      pass: environment.commandPassword,
      model: vehicle.model,
    });
    const isSent = await this.serverActions.submit(request, {
      successResponse: { pending: 'Command sent', Sended: 'Command sent' },
      refusalMessages: 'Command not worked!',
      noResponseHint: 'The device may already have received the command. Please check before you send it again.',
      showMessageAs: 'toast',
    });
    if (isSent) this.clearForm();
  }

  /** Clears the whole form. We only need to reset the company, because all other fields depend on it. */
  private clearForm() {
    this.company.set(undefined);
  }

  protected clearMsgBox() {
    const message = this.typedText() ? 'Your command box is clear' : 'Nothing to clear in command box';
    this.typedText.set('');
    void this.dialogs.presentToast(message);
  }
}
