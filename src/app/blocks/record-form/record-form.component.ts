import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { phoneLayout } from '@app/services/phone/device';
import { ResourceStatusComponent } from '../resource-status/resource-status.component';
import { formParts } from '../form/form-parts';
import { focusFirstField } from '../overlays';
import { Popup } from '../popup/popup';
import { PopupComponent } from '../popup/popup.component';
import { RecordForm } from './record-form';

/** Phones and low windows have room for the form or the list. */
const isScarce = matchMedia('(max-width: 767px), (max-height: 559px)');

/**
 * Stands around the fields of a record that is added or edited: above the list that it belongs to, where it folds, or
 * with `popup` in a popup, where buttons marked `foot` may stand beside its own, and what is marked `below` beneath the
 * form, say a map with a search. It says which of the two happens, saves, and lets go of the record.
 */
@Component({
  selector: 'app-record-form',
  imports: [ResourceStatusComponent, formParts, IonButton, NgTemplateOutlet, PopupComponent],
  template: `
    @let entries = record().entries;
    @if (popup()) {
      <app-popup [heading]="title()" [size]="size()">
        <form #form [formRoot]="entries" (keydown.enter)="hold($event)">
          <ng-container [ngTemplateOutlet]="fields" />
        </form>
        <ng-content select="[below]" />
        <app-resource-status foot="start" failureMessage="Not everything could be loaded." [of]="record().waitFor" />
        @if (record().remove(); as remove) {
          <ion-button foot="start" class="removes" fill="outline" (click)="remove()">Delete</ion-button>
        }
        <ng-content select="[foot=start]" ngProjectAs="[foot=start]" />
        <ng-content select="[foot]" ngProjectAs="[foot]" />
        <ion-button
          foot
          type="submit"
          [form]="form"
          [color]="removes() ? 'danger' : undefined"
          [disabled]="!record().canSave()"
        >
          {{ submitLabel() }}
        </ion-button>
      </app-popup>
    } @else {
      <details #details [open]="isOpen()" (toggle)="isOpen.set($any($event.target).open)">
        <summary>
          <h2>{{ title() }}</h2>
        </summary>
        <form [formRoot]="entries" (keydown.enter)="hold($event)">
          <ng-container [ngTemplateOutlet]="fields" />
          <div>
            <ion-button type="submit" [disabled]="!record().canSave()">{{ submitLabel() }}</ion-button>
            <ion-button fill="outline" [disabled]="entries().submitting()" (click)="clear()">
              {{ record().editedRecord() ? 'Cancel' : 'Clear' }}
            </ion-button>
          </div>
        </form>
        <app-resource-status failureMessage="Not everything could be loaded." [of]="record().waitFor" />
      </details>
    }
    <ng-template #fields><ng-content /></ng-template>
  `,
  styleUrl: './record-form.component.css',
})
export class RecordFormComponent {
  readonly record = input.required<RecordForm>();
  /** What the record is called: "invoice". */
  readonly noun = input('');
  /** Where "New" or "Edit" with the noun would not say what happens. */
  readonly heading = input<string>();
  /** With what the heading goes on: the plate number, IMEI or the like of what is changed. */
  readonly subject = input<string | number>();
  /** What the button says. */
  readonly submitLabel = input('Save');
  /** Whether it takes something away. */
  readonly removes = input(false, { transform: booleanAttribute });
  readonly popup = input(false, { transform: booleanAttribute });
  /** How wide the popup is. */
  readonly size = input<'small' | 'medium' | 'large'>('medium');

  protected readonly title = computed(() => {
    const heading = this.heading() ?? `${this.record().editedRecord() ? 'Edit' : 'New'} ${this.noun()}`;
    return this.subject() ? `${heading}: ${this.subject()}` : heading;
  });
  /** A low popup scrolls over both. */
  private readonly folds = inject(Popup, { optional: true }) ? phoneLayout : isScarce;
  protected readonly isOpen = linkedSignal(
    () => !!this.record().editedRecord() || !!this.record().copiedRecord() || !this.folds.matches,
  );
  private readonly details = viewChild<ElementRef<HTMLDetailsElement>>('details');

  constructor() {
    // The row whose button was pressed may be far down in the list.
    afterRenderEffect(() => {
      const details = this.details()?.nativeElement;
      const { record, copied } = this.record().held();
      if (!details || !(record ?? copied)) return;
      details.open = true;
      details.scrollIntoView({ block: 'nearest' });
      if (!phoneLayout.matches) focusFirstField(details);
    });
  }

  /** What was pressed goes with a form that folds. */
  protected clear() {
    this.record().clear();
    if (!this.isOpen()) this.details()!.nativeElement.querySelector('summary')!.focus();
  }

  /** Whoever collects lines presses the key after each; it would send the form before they are all there. */
  protected hold(event: Event) {
    if (this.record().collections.size && event.target instanceof HTMLInputElement) event.preventDefault();
  }
}
