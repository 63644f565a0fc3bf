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

/** Phones and short windows don't have room for both the form and its list. */
const smallWindow = matchMedia('(max-width: 767px), (max-height: 559px)');

/**
 * Shows a `recordForm`: a heading, the projected fields and the buttons. By default, it's a collapsible section above
 * the list of records. With `popup`, it's a popup instead. Additional buttons for the popup are marked `foot`, and
 * content below the form, such as a map with a search box, is marked `below`.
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
  /** What kind of record this is, e.g. "invoice" for the heading "New invoice" or "Edit invoice". */
  readonly noun = input('');
  /** Replaces the default heading, which consists of "New" or "Edit" and the noun. */
  readonly heading = input<string>();
  /** Added to the heading to show which record the form is about, e.g. a plate number or an IMEI. */
  readonly subject = input<string | number>();
  readonly submitLabel = input('Save');
  /** Styles the submit button as destructive. Only works in popups. */
  readonly destructive = input(false, { transform: booleanAttribute });
  readonly popup = input(false, { transform: booleanAttribute });
  /** Width of the popup. */
  readonly size = input<'small' | 'medium' | 'large'>('medium');

  protected readonly title = computed(() => {
    const heading = this.heading() ?? `${this.record().editedRecord() ? 'Edit' : 'New'} ${this.noun()}`;
    return this.subject() ? `${heading}: ${this.subject()}` : heading;
  });
  /**
   * Screens on which the form starts collapsed: phones and, outside popups, short windows. In a short popup, the form
   * can stay open, because it scrolls along with the list.
   */
  private readonly collapseQuery = inject(Popup, { optional: true }) ? phoneLayout : smallWindow;
  protected readonly isOpen = linkedSignal(
    () => !!this.record().editedRecord() || !!this.record().copiedRecord() || !this.collapseQuery.matches,
  );
  private readonly details = viewChild<ElementRef<HTMLDetailsElement>>('details');

  constructor() {
    // Open the form and scroll to it when the user edits or copies a record, because the record's row may be far down
    // the list.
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

  /**
   * Clears the form. If this collapses the form, the focused button disappears, so we move the focus to the heading.
   */
  protected clear() {
    this.record().clear();
    if (!this.isOpen()) this.details()!.nativeElement.querySelector('summary')!.focus();
  }

  /** Keeps Enter from submitting forms with a collection of lines, where users press it to add a line. */
  protected preventSubmitFromLine(event: Event) {
    if (this.record().collections.size && event.target instanceof HTMLInputElement) event.preventDefault();
  }
}
