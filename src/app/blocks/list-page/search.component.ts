import { Component, ElementRef, input, output, viewChildren } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '../choice-field/choice-field.component';
import { FieldComponent } from '../form/field.component';
import { FocusFirstEmpty } from '../form/focus-first-empty';
import { SearchResource } from './search-resource';

/** The fields of a search, above its list. Buttons inside stand beside Search and Clear. */
@Component({
  selector: 'app-search',
  imports: [ChoiceFieldComponent, FieldComponent, FocusFirstEmpty, IonButton],
  template: `
    <form appFocusFirstEmpty class="tool" (submit)="$event.preventDefault(); of().search()">
      @for (field of of().fields; track field.name) {
        @if (field.choices; as choices) {
          @if (field.isOpen()) {
            <app-choice-field
              class="tool"
              [label]="field.label()"
              [placeholder]="field.label()"
              [required]="!!field.required"
              [choices]="choices"
              [value]="field.value()"
              (valueChange)="of().setEntry(field.name, $event ?? '')"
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
                (input)="day.validity.badInput || of().setEntry(field.name, day.value)"
              />
            } @else {
              <input
                #entry
                type="search"
                [attr.inputmode]="field.kind === 'number' ? 'numeric' : null"
                [attr.autocapitalize]="field.kind ? 'none' : null"
                [attr.autocorrect]="field.kind ? 'off' : null"
                [placeholder]="field.label()"
                [size]="sizeFor(field.label())"
                [value]="field.value()"
                (input)="of().setEntry(field.name, field.kind ? compact(entry.value) : entry.value.trim())"
              />
            }
          </app-field>
        }
      }
      @if (!of().searchOnChange) {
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
      /* Days have their names above them. */
      form:has(.day) {
        align-items: end;
      }

      /* The first and the last day share a line. */
      :not(.day):has(+ .day + .day) {
        flex-basis: 100%;
      }
    }
  `,
})
export class SearchComponent<T> {
  readonly of = input.required<SearchResource<T>>();
  /** For a page with another list that was searched for by the same fields. */
  readonly cleared = output();

  private readonly days = viewChildren<ElementRef<HTMLInputElement>>('day');

  protected readonly sizeFor = (label: string) => Math.max(label.length + 3, 20);
  protected readonly compact = (text: string) => text.replace(/\s/g, '');

  protected clear() {
    this.of().clear();
    // Only the browser knows of half a date.
    const entries = this.of().fields.filter(({ kind }) => kind === 'day');
    this.days().forEach(({ nativeElement }, i) => (nativeElement.value = entries[i].value()));
    this.cleared.emit();
  }
}
