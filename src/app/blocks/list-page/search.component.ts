import { Component, ElementRef, input, output, viewChildren } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '../choice-field/choice-field.component';
import { FieldComponent } from '../form/field.component';
import { FocusFirstEmpty } from '../form/focus-first-empty';
import { SearchResource } from './search-resource';

/** Search form for a `searchResource`. Projected content, such as extra buttons, appears next to the "Clear" button. */
@Component({
  selector: 'app-search',
  imports: [ChoiceFieldComponent, FieldComponent, FocusFirstEmpty, IonButton],
  template: `
    <form appFocusFirstEmpty class="tool" (submit)="$event.preventDefault(); resource().search()">
      @for (field of resource().fields; track field.name) {
        @if (field.choices; as choices) {
          @if (field.isVisible()) {
            <app-choice-field
              class="tool"
              [label]="field.label()"
              [placeholder]="field.label()"
              [required]="!!field.required"
              [choices]="choices"
              [value]="field.value()"
              (valueChange)="resource().setEntry(field.name, $event ?? '')"
            />
          }
        } @else {
          <app-field [class.day]="field.kind === 'day'" [label]="field.label()" [required]="!!field.required">
            @if (field.kind === 'day') {
              <input
                #day
                type="date"
                [max]="field.max?.() ?? ''"
                [value]="field.value()"
                (input)="day.validity.badInput || resource().setEntry(field.name, day.value)"
              />
            } @else {
              <input
                #entry
                type="search"
                [attr.inputmode]="field.kind === 'number' ? 'numeric' : null"
                [attr.autocapitalize]="field.kind ? 'none' : null"
                [attr.autocorrect]="field.kind ? 'off' : null"
                [placeholder]="field.label()"
                [size]="getFieldSize(field.label())"
                [value]="field.value()"
                (input)="
                  resource().setEntry(
                    field.name,
                    field.kind && !field.mayContainSpaces?.() ? removeBlanks(entry.value) : entry.value.trim()
                  )
                "
              />
            }
          </app-field>
        }
      }
      @if (!resource().searchOnChange) {
        <ion-button class="tool" fill="outline" type="submit">Search</ion-button>
      }
      <ion-button class="tool" fill="outline" (click)="clear()">Clear</ion-button>
      <ng-content />
    </form>
  `,
  styles: `
    :host {
      display: contents;
    }

    @media (max-width: 767px) {
      /* On phones, date fields have a label above the input, so align everything at the bottom. */
      form:has(.day) {
        align-items: end;
      }

      /* Give the field before a pair of dates its own line, so that the two dates share the next one. */
      :not(.day):has(+ .day + .day) {
        flex-basis: 100%;
      }
    }
  `,
})
export class SearchComponent<T> {
  readonly resource = input.required<SearchResource<T>>();
  /** Emits when the user clicks "Clear", so that the page can reset other data that depends on the search. */
  readonly cleared = output();

  private readonly dateInputs = viewChildren<ElementRef<HTMLInputElement>>('day');

  /** Returns an input width, in characters, that leaves enough room for the label as a placeholder. */
  protected readonly getFieldSize = (label: string) => Math.max(label.length + 3, 20);
  protected readonly removeBlanks = (text: string) => text.replace(/\s/g, '');

  protected clear() {
    this.resource().clear();
    // A half-typed date never reaches the resource, so resetting the entry doesn't clear it. Reset the native input,
    // too.
    const dateFields = this.resource().fields.filter(({ kind }) => kind === 'day');
    this.dateInputs().forEach(({ nativeElement }, i) => (nativeElement.value = dateFields[i].value()));
    this.cleared.emit();
  }
}
