import { Component, inject, signal } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { FirstEmpty } from '@app/blocks/form/first-empty';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { latest, listedNames } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** What the server has recorded about any tracking device, found by its IMEI. */
@Component({
  selector: 'app-vts-diagnosis',
  imports: [
    AnswerComponent,
    ChoiceFieldComponent,
    FactsComponent,
    FirstEmpty,
    NodataImageComponent,
    SettingGroupComponent,
  ],
  template: `
    <app-choice-field
      appFirstEmpty
      label="IMEI"
      placeholder="Any part of the number"
      [choices]="devices"
      [(value)]="imeiNo"
      (typed)="search($event)"
    />
    @if (imeiNo()) {
      <app-setting-group [heading]="imeiNo()">
        <div class="record">
          <app-answer none="Nothing is recorded about this device." [of]="record">
            <app-facts [of]="record.value()" />
          </app-answer>
        </div>
      </app-setting-group>
    } @else {
      <app-nodata-image>Choose an IMEI to see what is recorded about its device.</app-nodata-image>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 16px;
    }

    app-choice-field {
      max-width: var(--width-field);
    }

    app-setting-group {
      max-width: var(--width-form);
    }

    .record {
      padding: 4px 16px 8px;
      border-top: 1px solid var(--line);
    }
  `,
})
export class VtsDiagnosisComponent {
  private readonly server = inject(Server);

  protected readonly devices = listedNames(() => get('/simcard/get/imei/list'), 'imeiNo');
  protected readonly imeiNo = signal('');
  protected readonly record = latest(() => {
    const imeiNo = this.imeiNo();
    return imeiNo ? this.server.recordSoFar(post('/simcard/get/Diagnosis', { imeiNo })) : undefined;
  }, {});

  /** The record shown is always that of the number in the field; a number typed or pasted in full shows its own. */
  protected search(text: string) {
    const typed = text.trim();
    this.imeiNo.set(this.devices.value().includes(typed) ? typed : '');
    if (!typed) this.devices.reload();
  }
}
