import { Component, computed, inject, input, signal } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { environment } from '@env/environment';

const fewFields = 5;

/** What the server keeps about a vehicle: the given one, or the chosen one. */
@Component({
  selector: 'app-vts-info',
  imports: [AnswerComponent, FactsComponent],
  template: `
    <app-answer [of]="liveData">
      @if (fields().length) {
        <app-facts [of]="shown()" />
        @if (fields().length > fewFields) {
          <button type="button" [attr.aria-expanded]="moreData()" (click)="toggleData()">
            {{ moreData() ? 'Show less' : 'Show more' }}
          </button>
        }
      } @else {
        No data available
      }
    </app-answer>
  `,
  styles: `
    :host {
      display: block;
    }

    button {
      padding: 4px 0;
      border: 0;
      background: none;
      color: var(--accent);
      font: inherit;
      cursor: pointer;
    }
  `,
})
export class VtsInfoComponent {
  private readonly ajax = inject(AjaxService);
  private readonly chosen = inject(ChosenVehicle);

  /** VIN */
  readonly gridView = input<string>();

  protected readonly moreData = signal(true);
  protected readonly liveData = latest<object | undefined>(() => {
    const vin = this.gridView() ?? this.chosen.vin();
    if (!vin) return undefined;
    return this.ajax.ajaxGet<object>(`${environment.serverUrl.web}/site/vehicleInfo?vin=${encodeURIComponent(vin)}`);
  }, undefined);

  protected readonly fewFields = fewFields;
  protected readonly fields = computed(() => Object.entries(this.liveData.value() ?? {}));
  protected readonly shown = computed(() =>
    Object.fromEntries(this.moreData() ? this.fields() : this.fields().slice(0, fewFields)),
  );

  protected toggleData() {
    this.moreData.update(isMore => !isMore);
  }
}
