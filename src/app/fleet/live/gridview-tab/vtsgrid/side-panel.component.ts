import { NgComponentOutlet } from '@angular/common';
import { afterRenderEffect, Component, computed, ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ChunkLoader } from '@app/blocks/chunk-loader';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { serverResource } from '@app/services/server-resource';
import { LiveRecord } from '@app/services/live/live-record';
import { sidePanels } from '../../../fleet.panels';
import { VehicleActions } from '../vehicle-actions';
import { VehicleFunctionComponent } from '../vehicle-function/vehicle-function.component';
import { PanelName, VehicleList } from '../vehicle-list';

/** Actions shown as icons without text. "Share" is left out because "Link" does the same job on desktops. */
const actionsWithIcon = ['Alerts', 'Edit vehicle', 'Settings', 'Link'];

/** Shows the selected vehicle beside the list: its card, its actions and one of its panels. */
@Component({
  selector: 'app-side-panel',
  imports: [ResourceStatusComponent, GridCardWebsiteComponent, IonIcon, NgComponentOutlet, VehicleFunctionComponent],
  template: `
    <app-grid-card-website pageName="sidepanel" [commonData]="vehicle()" />
    <app-vehicle-function
      [plateNo]="vehicle().plateNo"
      [availablePanels]="panelNames"
      [(selectedPanel)]="list.selectedPanel"
      (panelChange)="openedPanel.set($event)"
    >
      @for (name of iconActionNames(); track name) {
        <button type="button" [title]="name" (click)="actions.actionsByName[name].run()">
          <ion-icon [name]="actions.actionsByName[name].icon" [attr.aria-label]="name" />
          @if (name === 'Alerts') {
            <b>{{ list.alertCount() || '' }}</b>
          }
        </button>
      }
    </app-vehicle-function>
    <div #panelElement class="opened" [class.waiting]="!panel.loaded()">
      <app-resource-status failureMessage="Could not be loaded." [resource]="panel">
        @if (panel.value(); as panel) {
          <ng-container [ngComponentOutlet]="panel.component" [ngComponentOutletInputs]="panelInputs()" />
        }
      </app-resource-status>
    </div>
  `,
  styleUrl: './side-panel.component.css',
})
export class SidePanelComponent {
  protected readonly actions = inject(VehicleActions);
  protected readonly list = inject(VehicleList);
  private readonly chunkLoader = inject(ChunkLoader);

  readonly vehicle = input.required<LiveRecord>();

  protected readonly panelNames = Object.keys(sidePanels) as PanelName[];
  protected readonly openedPanel = signal<PanelName>('gridview');
  protected readonly panel = serverResource(() => {
    const { loadComponent, buildInputs } = sidePanels[this.openedPanel()]!;
    return this.chunkLoader.loadChunk(loadComponent).pipe(map(component => component && { component, buildInputs }));
  }, undefined);
  protected readonly panelInputs = computed(() => this.panel.value()?.buildInputs?.(this.vehicle()));

  protected readonly iconActionNames = computed(() =>
    this.actions.findActionNames(this.vehicle().icon).filter(name => actionsWithIcon.includes(name)),
  );

  private readonly panelElement = viewChild.required<ElementRef<HTMLElement>>('panelElement');

  constructor() {
    // Scroll to each panel that the user opens. Skip the first one, which is open from the start, because scrolling to
    // it would hide the vehicle's card.
    let isFirstPanel = true;
    afterRenderEffect(() => {
      if (!this.panel.value()) return;
      if (!isFirstPanel) this.panelElement().nativeElement.scrollIntoView({ block: 'nearest' });
      isFirstPanel = false;
    });
  }
}
