import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { EntryForm } from './entry-form';

/** Popup with the form for an expense or income. */
@Component({
  selector: 'app-entry-fields',
  imports: [IonButton, recordParts, RouterLink],
  template: `
    @let entry = entryForm();
    @let entries = entry.entries;
    <app-record-form popup [noun]="entry.noun" [record]="entry">
      @if (entry.hasNoCurrency()) {
        <p>Please choose the company’s <a routerLink="/currency-settings">currency</a> first.</p>
      }
      <app-choice-field label="Vehicle" [choices]="entry.vehicles" [formField]="entries.vin" />
      <app-choice-field
        label="Trip"
        [hint]="entry.hasNoTrip() ? 'No Trip Found' : ''"
        [choices]="entry.trips"
        [dependsOn]="entries.vin"
        [formField]="entries.tripname"
      />
      <app-choice-field [label]="entry.groupLabel" [choices]="entry.groupNames" [formField]="entries.incomeandexpense">
        <ion-button class="tool" fill="outline" (click)="entry.addGroup()">New group</ion-button>
      </app-choice-field>
      <app-input label="Cost" inputmode="decimal" [hint]="entry.currency()" [formField]="entries.cost" />
      <app-input label="Date" type="date" [formField]="entries.fromDate" />
      <app-input label="Time" type="time" [formField]="entries.fromtime" />
      <app-input label="Description" [lines]="2" [formField]="entries.description" />
      <ion-button foot fill="outline" (click)="entry.empty()">Clear</ion-button>
    </app-record-form>
  `,
  styles: `
    p {
      grid-column: 1 / -1;
    }
  `,
})
export class EntryFieldsComponent {
  readonly entryForm = input.required<EntryForm>();
}
