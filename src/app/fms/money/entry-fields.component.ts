import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { EntryForm } from './entry-form';

/** Popup for adding or editing an expense or income. */
@Component({
  selector: 'app-entry-fields',
  imports: [IonButton, recordParts, RouterLink],
  template: `
    @let form = entryForm();
    @let fields = form.entries;
    <app-record-form popup [noun]="form.noun" [record]="form">
      @if (form.hasNoCurrency()) {
        <p>Please choose the company’s <a routerLink="/currency-settings">currency</a> first.</p>
      }
      <app-choice-field label="Vehicle" [choices]="form.plateNumbers" [formField]="fields.vin" />
      <app-choice-field
        label="Trip"
        [hint]="form.hasNoTrips() ? 'No Trip Found' : ''"
        [choices]="form.tripNames"
        [dependsOn]="fields.vin"
        [formField]="fields.tripname"
      />
      <app-choice-field [label]="form.groupLabel" [choices]="form.groupNames" [formField]="fields.incomeandexpense">
        <ion-button class="tool" fill="outline" (click)="form.addGroup()">New group</ion-button>
      </app-choice-field>
      <app-input label="Cost" inputmode="decimal" [hint]="form.currencyCode()" [formField]="fields.cost" />
      <app-input label="Date" type="date" [formField]="fields.fromDate" />
      <app-input label="Time" type="time" [formField]="fields.fromtime" />
      <app-input label="Description" [lines]="2" [formField]="fields.description" />
      <ion-button foot fill="outline" (click)="form.clearFields()">Clear</ion-button>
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
