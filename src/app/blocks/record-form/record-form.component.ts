import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { phoneLayout } from '@app/services/phone/device';
import { formParts } from '../form/form-parts';
import { PopupComponent } from '../popup/popup.component';
import { RecordForm } from './record-form';

/**
 * Stands around the fields of a record that is added or edited: above the list that it belongs to, where it folds, or
 * with `popup` in a popup, where buttons marked `foot` may stand beside its own. It says which of the two happens, saves, and lets go of the record.
 */
@Component({
  selector: 'app-record-form',
  imports: [formParts, IonButton, NgTemplateOutlet, PopupComponent],
  template: `
    @let entries = record().entries;
    @if (popup()) {
      <app-popup [heading]="heading()">
        <form id="record" [formRoot]="entries"><ng-container [ngTemplateOutlet]="fields" /></form>
        @if (record().remove(); as remove) {
          <ion-button foot="start" class="removes" fill="outline" (click)="remove()">Delete</ion-button>
        }
        <ng-content select="[foot]" ngProjectAs="[foot]" />
        <ion-button foot type="submit" form="record" [disabled]="!record().canSave()">Save</ion-button>
      </app-popup>
    } @else {
      <details [open]="isOpen()" (toggle)="isOpen.set($any($event.target).open)">
        <summary>
          <h2>{{ heading() }}</h2>
        </summary>
        <form [formRoot]="entries">
          <ng-container [ngTemplateOutlet]="fields" />
          <div>
            <ion-button type="submit" [disabled]="!record().canSave()">Save</ion-button>
            <ion-button fill="outline" [disabled]="entries().submitting()" (click)="record().clear()">
              {{ record().edited() ? 'Cancel' : 'Clear' }}
            </ion-button>
          </div>
        </form>
      </details>
    }
    <ng-template #fields><ng-content /></ng-template>
  `,
  styleUrl: './record-form.component.css',
})
export class RecordFormComponent {
  readonly record = input.required<RecordForm>();
  /** What the record is called: "invoice". */
  readonly noun = input.required<string>();
  readonly popup = input(false, { transform: booleanAttribute });

  protected readonly heading = computed(() => `${this.record().edited() ? 'Edit' : 'New'} ${this.noun()}`);
  /** Phones have room for the form or the list. */
  protected readonly isOpen = linkedSignal(() => !!this.record().edited() || !phoneLayout.matches);
}
