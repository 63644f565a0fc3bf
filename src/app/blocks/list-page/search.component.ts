import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '../choice-field/choice-field.component';
import { LookUp } from './look-up';

/** The fields of a search, above its list. Buttons inside stand beside Search and Clear. */
@Component({
  selector: 'app-search',
  imports: [ChoiceFieldComponent, IonButton],
  template: `
    <form class="tool" (submit)="$event.preventDefault(); of().search()">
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
              (valueChange)="of().enter(field.name, $event ?? '')"
            />
          }
        } @else if (field.kind === 'day') {
          <label>
            {{ field.label() }}
            <input
              #day
              type="date"
              [max]="field.max?.() ?? ''"
              [required]="!!field.required"
              [value]="field.value()"
              (input)="day.validity.badInput || of().enter(field.name, day.value)"
            />
          </label>
        } @else {
          <input
            #entry
            type="search"
            [attr.inputmode]="field.kind === 'number' ? 'numeric' : null"
            [placeholder]="field.label()"
            [size]="sizeFor(field.label())"
            [attr.aria-label]="field.label()"
            [required]="!!field.required"
            [value]="field.value()"
            (input)="of().enter(field.name, field.kind ? compact(entry.value) : entry.value.trim())"
          />
        }
      }
      @if (!of().follows) {
        <ion-button class="tool" fill="outline" type="submit">Search</ion-button>
      }
      <ion-button class="tool" fill="outline" (click)="of().clear()">Clear</ion-button>
      <ng-content />
    </form>
  `,
  styles: `
    :host {
      display: contents;
    }

    label {
      display: flex;
      align-items: center;
      gap: 8px;
      color: var(--ink-soft);
      font-size: var(--text-note);
    }

    @media (max-width: 767px) {
      form {
        align-items: end;
      }

      /* Room for a date and its calendar. */
      label {
        flex: 1 1 160px;
        flex-direction: column;
        align-items: stretch;
        gap: 4px;
      }

      /* The first and the last day share a line. */
      :not(label):has(+ label + label) {
        flex-basis: 100%;
      }
    }
  `,
})
export class SearchComponent<T> {
  readonly of = input.required<LookUp<T>>();

  protected readonly sizeFor = (label: string) => Math.max(label.length + 3, 20);
  protected readonly compact = (text: string) => text.replace(/\s/g, '');
}
