import { Component, ElementRef, input, model, signal, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/**
 * Search box, usually in a page's top bar. On phones, it's hidden behind a button, and closing it clears the search.
 */
@Component({
  selector: 'app-page-search',
  imports: [IonIcon],
  template: `
    <button type="button" class="icon-button opener" [attr.aria-label]="label()" (click)="open()">
      <ion-icon name="search-outline" aria-hidden="true" />
    </button>
    <div role="search" [class.open]="isOpen() || text()">
      <input
        #box
        type="search"
        autocorrect="off"
        [attr.autocapitalize]="autocapitalize()"
        [placeholder]="label()"
        [attr.aria-label]="label()"
        [value]="text()"
        (input)="text.set(box.value)"
      />
      <button type="button" class="icon-button closer" aria-label="Close the search" (click)="close()">
        <ion-icon name="close-outline" aria-hidden="true" />
      </button>
    </div>
  `,
  styleUrl: './page-search.component.css',
})
export class PageSearchComponent {
  readonly label = input.required<string>();
  readonly text = model('');
  readonly autocapitalize = input<string>();

  protected readonly isOpen = signal(false);
  private readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  protected open() {
    this.isOpen.set(true);
    // Wait for the search box to appear, because browsers can't focus hidden elements.
    setTimeout(() => this.box().nativeElement.focus());
  }

  protected close() {
    this.isOpen.set(false);
    this.text.set('');
  }
}
