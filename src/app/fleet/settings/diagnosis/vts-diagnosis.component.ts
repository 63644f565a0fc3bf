import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subscription } from 'rxjs';
import { environment } from '@env/environment';
import { readReply, Reply } from '@app/blocks/answers';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { SearchChoiceComponent } from '@app/blocks/search-choice/search-choice.component';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { parseJson } from '@app/services/session/session';

const imeiLength = 15;

/** What the server has recorded about any tracking device, found by its IMEI. */
@Component({
  selector: 'app-vts-diagnosis',
  imports: [FactsComponent, SearchChoiceComponent, SettingGroupComponent],
  template: `
    <app-search-choice
      label="IMEI"
      placeholder="Any part of the number"
      [choices]="imei()"
      (typed)="hide($event)"
      (chosen)="submit($event)"
    />
    @if (data(); as data) {
      <app-setting-group [heading]="imeiNo()">
        <div class="record">
          @if (data.answered && data.value) {
            <app-facts [of]="data.value" />
          } @else {
            {{ data.answered ? 'Nothing is recorded about this device.' : 'The server did not answer.' }}
          }
        </div>
      </app-setting-group>
    }
  `,
  styles: `
    :host {
      display: grid;
      max-width: 640px;
      gap: 16px;
    }
    .record {
      padding: 4px 16px 8px;
      border-top: 1px solid var(--line);
    }
  `,
})
export class VtsDiagnosisComponent {
  private readonly ajax = inject(AjaxService);
  private readonly destroyed = inject(DestroyRef);

  protected readonly imei = signal<string[]>([]);
  protected readonly imeiNo = signal('');
  protected readonly data = signal<Reply | undefined>(undefined);

  private asked?: Subscription;

  constructor() {
    this.getImei();
  }

  private getImei() {
    this.ajax
      .ajaxGetWithString(`${environment.serverUrl.web}/simcard/get/imei/list`)
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe(text => this.imei.update(known => parseJson<string[]>(text) ?? known));
  }

  /** Another number is being looked for, so the record shown goes. */
  protected hide(text: string) {
    if (text.length !== imeiLength) {
      this.asked?.unsubscribe();
      this.data.set(undefined);
    }
    if (!text.trim()) this.getImei();
  }

  protected submit(imeiNo: string) {
    this.imeiNo.set(imeiNo);
    this.data.set(undefined);
    this.asked?.unsubscribe();
    this.asked = this.ajax
      .ajaxPostWithBody(`${environment.serverUrl.web}/simcard/get/Diagnosis`, { imeiNo })
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe(record => this.data.set(readReply(record)));
  }
}
