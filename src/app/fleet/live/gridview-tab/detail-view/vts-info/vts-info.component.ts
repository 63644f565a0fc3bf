import { Component, computed, inject, input, signal } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { LiveFleet } from '@app/services/live/live-fleet';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

const fewFields = 5;

/** What the server keeps about a vehicle: the given one, or the chosen one. */
@Component({
  selector: 'app-vts-info',
  imports: [AnswerComponent, FactsComponent],
  template: `
    <app-answer none="No data available" [of]="info">
      <app-facts [of]="shown()" />
      @if (fields().length > fewFields) {
        <button type="button" [attr.aria-expanded]="showsAll()" (click)="showsAll.set(!showsAll())">
          {{ showsAll() ? 'Show less' : 'Show more' }}
        </button>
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
  private readonly chosen = inject(ChosenVehicle);
  private readonly fleet = inject(LiveFleet);
  private readonly server = inject(Server);

  readonly vin = input<string>();
  private readonly plateNo = computed(() => this.fleet.record(this.vin() ?? '')?.plateNo);

  protected readonly showsAll = signal(true);
  protected readonly info = latest<object>(() => {
    // Whoever edits the vehicle beside it finds the new plate here too.
    this.plateNo();
    const vin = this.vin() ?? this.chosen.vin();
    return vin ? this.server.recordSoFar(get('/site/vehicleInfo', { vin })) : undefined;
  }, {});

  protected readonly fewFields = fewFields;
  protected readonly fields = computed(() => Object.entries(this.info.value()));
  protected readonly shown = computed(() =>
    Object.fromEntries(this.showsAll() ? this.fields() : this.fields().slice(0, fewFields)),
  );
}
