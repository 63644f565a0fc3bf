import { Component, computed, inject, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { statusWord } from '@app/components/vehicle-card/vehicle-readings';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { onBackButton } from '@app/services/phone/back-button';
import { VehicleActions } from '../vehicle-actions';

/** What can be done with the chosen vehicle, at the thumb. */
@Component({
  selector: 'app-action-sheet',
  imports: [IonIcon],
  template: `
    <button type="button" class="beside" aria-label="Close" (click)="closed.emit()"></button>
    <div class="sheet" role="dialog" [attr.aria-label]="vehicle()?.plateNo">
      @if (vehicle(); as vehicle) {
        <h2>
          {{ vehicle.plateNo }} <span>{{ statusWord(vehicle) }}</span>
        </h2>
        <div class="actions">
          @for (name of offered(); track name) {
            <button type="button" (click)="run(name)">
              <ion-icon [name]="actions.all[name].icon" aria-hidden="true" />
              {{ name }}
            </button>
          }
        </div>
      }
    </div>
  `,
  styleUrl: './action-sheet.component.css',
  host: { '(document:keydown.escape)': 'closed.emit()' },
})
export class ActionSheetComponent {
  protected readonly actions = inject(VehicleActions);

  readonly closed = output();

  protected readonly vehicle = inject(ChosenVehicle).record;
  protected readonly statusWord = statusWord;
  protected readonly offered = computed(() => this.actions.offered(this.vehicle()?.icon));

  constructor() {
    onBackButton(() => this.closed.emit(), 98);
  }

  protected run(name: string) {
    this.closed.emit();
    this.actions.all[name].run();
  }
}
