import { Component, inject, signal } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { serverResource, choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Lets users look up a device by its IMEI and shows what the server has on record about it. */
@Component({
  selector: 'app-vts-diagnosis',
  imports: [
    ResourceStatusComponent,
    ChoiceFieldComponent,
    RecordDetailsComponent,
    FocusFirstEmpty,
    NodataImageComponent,
    SettingGroupComponent,
  ],
  template: `
    <app-choice-field
      appFocusFirstEmpty
      label="IMEI"
      placeholder="Any part of the number"
      [choices]="imeis"
      [(value)]="imeiNo"
      (typed)="selectTypedImei($event)"
    />
    @if (imeiNo()) {
      <app-setting-group [heading]="imeiNo()">
        <div class="record">
          <app-resource-status emptyMessage="Nothing is recorded about this device." [resource]="record">
            <app-record-details [record]="record.value()" />
          </app-resource-status>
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

  protected readonly imeis = choicesByKeyResource(() => get('/simcard/get/imei/list'), 'imeiNo');
  protected readonly imeiNo = signal('');
  protected readonly record = serverResource(() => {
    const imeiNo = this.imeiNo();
    return imeiNo ? this.server.loadRecordOrEmpty(post('/simcard/get/Diagnosis', { imeiNo })) : undefined;
  }, {});

  /**
   * Selects a device as soon as its full IMEI is typed or pasted. Clears the selection while the IMEI is incomplete.
   */
  protected selectTypedImei(text: string) {
    const typedImei = text.trim();
    const isComplete = this.imeis.value().includes(typedImei);
    this.imeiNo.set(isComplete ? typedImei : '');
    if (!typedImei) this.imeis.reload();
  }
}
