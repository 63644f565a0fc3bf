import { afterNextRender, Component, computed, ElementRef, inject, output, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { formatStatus } from '@app/components/vehicle-card/vehicle-readings';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { onBackButton } from '@app/services/phone/back-button';
import { VehicleActions } from '../vehicle-actions';

/** The back button closes an open popup (100) or the side menu (99) before this sheet. */
const backButtonPriority = 98;

/** Bottom sheet with the actions for the selected vehicle. */
@Component({
  selector: 'app-action-sheet',
  imports: [IonIcon],
  template: `
    <dialog #sheet [attr.aria-label]="vehicle()?.plateNo" (close)="closed.emit()">
      @if (vehicle(); as vehicle) {
        <header>
          <!-- Focus the heading first. Otherwise, Safari would show a focus ring around the close button. -->
          <h2 tabindex="-1" autofocus>
            {{ vehicle.plateNo }} <span>{{ formatStatus(vehicle) }}</span>
          </h2>
          <button type="button" class="icon-button" aria-label="Close" (click)="sheet.close()">
            <ion-icon name="close-outline" aria-hidden="true" />
          </button>
        </header>
        <div class="actions">
          @for (name of actionNames(); track name) {
            <button type="button" (click)="runAction(name)">
              <ion-icon [name]="actions.actionsByName[name].icon" aria-hidden="true" />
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
  protected readonly formatStatus = formatStatus;
  protected readonly actionNames = computed(() => this.actions.findActionNames(this.vehicle()?.icon));

  private readonly sheet = viewChild.required<ElementRef<HTMLDialogElement>>('sheet');

  constructor() {
    afterNextRender(() => {
      const sheet = this.sheet().nativeElement;
      // A modal dialog traps the focus, and the browser restores the focus when the dialog closes.
      sheet.showModal();
      // Close on a tap outside the sheet. The `closedby` attribute would do this for us, but iPhones don't support it.
      sheet.onclick = ({ target, clientX, clientY }) => {
        const { left, right, top } = sheet.getBoundingClientRect();
        const isOutside = clientX < left || clientX > right || clientY < top;
        if (target === sheet && isOutside) sheet.close();
      };
    });
    onBackButton(() => this.sheet().nativeElement.close(), backButtonPriority);
  }

  protected runAction(name: string) {
    this.sheet().nativeElement.close();
    this.actions.actionsByName[name].run();
  }
}
