import { afterNextRender, Component, computed, ElementRef, inject, output, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { formatStatus } from '@app/components/vehicle-card/vehicle-readings';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { onBackButton } from '@app/services/phone/back-button';
import { VehicleActions } from '../vehicle-actions';

/** Sheet at the bottom of the screen with the actions for the selected vehicle. */
@Component({
  selector: 'app-action-sheet',
  imports: [IonIcon],
  template: `
    <dialog #sheet [attr.aria-label]="vehicle()?.plateNo" (close)="closed.emit()">
      @if (vehicle(); as vehicle) {
        <header>
          <h2>
            {{ vehicle.plateNo }} <span>{{ statusWord(vehicle) }}</span>
          </h2>
          <button type="button" class="icon-button" aria-label="Close" (click)="sheet.close()">
            <ion-icon name="close-outline" aria-hidden="true" />
          </button>
        </header>
        <div class="actions">
          @for (name of offered(); track name) {
            <button type="button" (click)="run(name)">
              <ion-icon [name]="actions.all[name].icon" aria-hidden="true" />
              {{ name }}
            </button>
          }
        </div>
      }
    </dialog>
  `,
  styleUrl: './action-sheet.component.css',
})
export class ActionSheetComponent {
  protected readonly actions = inject(VehicleActions);

  readonly closed = output();

  protected readonly vehicle = inject(SelectedVehicle).record;
  protected readonly statusWord = formatStatus;
  protected readonly offered = computed(() => this.actions.offered(this.vehicle()?.icon));

  private readonly sheet = viewChild.required<ElementRef<HTMLDialogElement>>('sheet');

  constructor() {
    afterNextRender(() => {
      const sheet = this.sheet().nativeElement;
      // A modal dialog traps the focus, and the browser restores it afterwards.
      sheet.showModal();
      // Close on a tap outside. The attribute `closedby` would do that, but iPhones don't support it.
      sheet.onclick = ({ target, clientX, clientY }) => {
        const { left, right, top } = sheet.getBoundingClientRect();
        if (target === sheet && (clientX < left || clientX > right || clientY < top)) sheet.close();
      };
    });
    onBackButton(() => this.sheet().nativeElement.close(), 98);
  }

  protected run(name: string) {
    this.sheet().nativeElement.close();
    this.actions.all[name].run();
  }
}
