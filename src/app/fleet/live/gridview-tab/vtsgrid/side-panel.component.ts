import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, input, resource, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { PanelName, VehicleFunctionComponent } from '../vehicle-function/vehicle-function.component';
import { LiveRecord } from '@app/services/live/live-record';
import { sidePanels } from '../side-panels';
import { VehicleActions } from '../vehicle-actions';
import { VehicleList } from '../vehicle-list';

/** The chosen vehicle beside the list, with one of its panels. */
@Component({
  selector: 'app-side-panel',
  imports: [GridCardWebsiteComponent, IonButton, IonIcon, NgComponentOutlet, VehicleFunctionComponent],
  template: `
    <app-grid-card-website pageName="sidepanel" [commonData]="vehicle()" />
    <div class="functions">
      <app-vehicle-function
        [plateNo]="vehicle().plateNo"
        [panels]="panelNames"
        (gridView)="vehicleFunctionClick($event)"
      />
      @for (name of more(); track name) {
        <button type="button" [title]="name" (click)="actions.all[name].run()">
          <ion-icon [name]="actions.all[name].icon" [attr.aria-label]="name" />
          @if (name === 'Alerts' && list.vehicleAlertCount(); as count) {
            <b>{{ count }}</b>
          }
        </button>
      }
    </div>
    @if (panel.hasValue()) {
      <div class="panel">
        <ng-container [ngComponentOutlet]="panel.value()" [ngComponentOutletInputs]="inputs()" />
      </div>
    } @else if (panel.error()) {
      <p role="alert">
        Not loaded.
        <ion-button size="small" fill="clear" (click)="panel.reload()">Try again</ion-button>
      </p>
    }
  `,
  styleUrl: './side-panel.component.css',
})
export class SidePanelComponent {
  protected readonly actions = inject(VehicleActions);
  protected readonly list = inject(VehicleList);

  readonly vehicle = input.required<LiveRecord>();

  private readonly built = Object.keys(sidePanels) as PanelName[];
  /** A single panel needs no button. */
  protected readonly panelNames = this.built.length > 1 ? this.built : [];
  protected readonly pageSeleter = signal<PanelName>('gridview');
  protected readonly panel = resource({
    params: () => this.pageSeleter(),
    loader: ({ params }) => sidePanels[params]!.load(),
  });
  protected readonly inputs = computed(() => sidePanels[this.pageSeleter()]!.inputs?.(this.vehicle()));

  /** What the function bar has no room for. Desktops share by copying the link. */
  protected readonly more = computed(() =>
    this.actions
      .offered(this.vehicle().icon)
      .filter(name => ['Alerts', 'Edit vehicle', 'Settings', 'Link'].includes(name)),
  );

  protected vehicleFunctionClick(pageName: PanelName) {
    this.pageSeleter.set(pageName);
  }
}
