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

/** Phones and low windows don't have room for both the form and its list. */
const smallWindow = matchMedia('(max-width: 767px), (max-height: 559px)');

/**
 * The frame of a `recordForm`: puts a heading and buttons around the projected fields. By default the form is above the
 * list of its records and can be collapsed. With `popup` it is in a popup; further buttons of the popup are marked
 * `foot`, and elements beneath the form, such as a map with a search, are marked `below`.
 */
@Component({
  selector: 'app-record-form',
  imports: [ResourceStatusComponent, formParts, IonButton, NgTemplateOutlet, PopupComponent],
  template: `
    @let entries = record().entries;
    @if (popup()) {
      <app-popup [heading]="title()" [size]="size()">
        <form #form [formRoot]="entries" (keydown.enter)="preventSubmitFromLine($event)">
          <ng-container [ngTemplateOutlet]="fields" />
        </form>
        <ng-content select="[below]" />
        <app-resource-status
          foot="start"
          failureMessage="Not everything could be loaded."
          [resource]="record().waitFor"
        />
        @if (record().remove(); as remove) {
          <ion-button foot="start" class="destructive" fill="outline" (click)="remove()">Delete</ion-button>
        }
        <ng-content select="[foot=start]" ngProjectAs="[foot=start]" />
        <ng-content select="[foot]" ngProjectAs="[foot]" />
        <ion-button
          foot
          type="submit"
          [form]="form"
          [color]="destructive() ? 'danger' : undefined"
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
        <form [formRoot]="entries" (keydown.enter)="preventSubmitFromLine($event)">
          <ng-container [ngTemplateOutlet]="fields" />
          <div>
            <ion-button type="submit" [disabled]="!record().canSave()">{{ submitLabel() }}</ion-button>
            <ion-button fill="outline" [disabled]="entries().submitting()" (click)="clear()">
              {{ record().editedRecord() ? 'Cancel' : 'Clear' }}
            </ion-button>
          </div>
        </form>
        <app-resource-status failureMessage="Not everything could be loaded." [resource]="record().waitFor" />
      </details>
    }
    <ng-template #fields><ng-content /></ng-template>
  `,
  styleUrl: './record-form.component.css',
})
export class RecordFormComponent {
  readonly record = input.required<RecordForm>();
  /** What the record is called, such as "invoice". */
  readonly noun = input('');
  /** Heading in place of "New" or "Edit" with the noun. */
  readonly heading = input<string>();
  /** Identifies the edited record in the heading, for example a plate number or an IMEI. */
  readonly subject = input<string | number>();
  readonly submitLabel = input('Save');
  /** Shows the submit button as destructive. */
  readonly destructive = input(false, { transform: booleanAttribute });
  readonly popup = input(false, { transform: booleanAttribute });
  /** Width of the popup. */
  readonly size = input<'small' | 'medium' | 'large'>('medium');

  protected readonly title = computed(() => {
    const heading = this.heading() ?? `${this.record().editedRecord() ? 'Edit' : 'New'} ${this.noun()}`;
    return this.subject() ? `${heading}: ${this.subject()}` : heading;
  });
  /**
   * The screens on which the form starts collapsed. In popups these are only phones: if a popup is not high enough, its
   * form scrolls together with the list, and so doesn't take space from it.
   */
  private readonly collapseQuery = inject(Popup, { optional: true }) ? phoneLayout : smallWindow;
  protected readonly isOpen = linkedSignal(
    () => !!this.record().editedRecord() || !!this.record().copiedRecord() || !this.collapseQuery.matches,
  );
  private readonly details = viewChild<ElementRef<HTMLDetailsElement>>('details');

  constructor() {
    // Show the form when the user edits or copies a record, because its row may be far down in the list.
    afterRenderEffect(() => {
      const details = this.details()?.nativeElement;
      const { editedRecord, copiedRecord } = this.record().source();
      const isFilledFromRecord = !!editedRecord || !!copiedRecord;
      if (!details || !isFilledFromRecord) return;
      details.open = true;
      details.scrollIntoView({ block: 'nearest' });
      if (!phoneLayout.matches) focusFirstField(details);
    });
  }

  /** Clears the form. If that collapses it, the focused button disappears, so the focus moves to the heading. */
  protected clear() {
    this.record().clear();
    if (!this.isOpen()) this.details()!.nativeElement.querySelector('summary')!.focus();
  }

  /** In forms with a collection of lines, the Enter key adds a line and must not submit the form. */
  protected preventSubmitFromLine(event: Event) {
    if (this.record().collections.size && event.target instanceof HTMLInputElement) event.preventDefault();
  }
}
