import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  input,
} from '@angular/core';
import { FormRoot } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { focusFieldOfOverlay } from '../overlays';
import { Popup } from './popup';

/**
 * Popup layout with a heading, a close button, the content and a footer. Elements marked `bar` go next to the heading.
 * Buttons marked `foot` go into the footer, and `foot="start"` puts them on the left. If the projected content contains
 * a `[formRoot]`, there's also a "Cancel" button. With `fills`, the content extends to the popup's edges, e.g. for a
 * map or a list.
 */
@Component({
  selector: 'app-popup',
  imports: [IonButton, IonIcon],
  template: `
    <header role="none">
      <h2>{{ heading() }}</h2>
      <ng-content select="[bar]" />
      <button type="button" class="icon-button" aria-label="Close" (click)="popup.close()">
        <ion-icon name="close-outline" aria-hidden="true" />
      </button>
    </header>
    <div class="content" [class.fills]="fills()" [inert]="isSending()"><ng-content /></div>
    <footer role="none">
      <ng-content select="[foot=start]" />
      @if (form()) {
        <ion-button fill="outline" (click)="popup.close()">Cancel</ion-button>
      }
      <ng-content select="[foot]" />
    </footer>
  `,
  styleUrl: './popup.component.css',
  host: { '[attr.size]': 'size()' },
})
export class PopupComponent {
  protected readonly popup = inject(Popup);

  readonly heading = input.required<string>();
  /** Width: `small` for a line or two, `medium` for a form or text, `large` for a list. */
  readonly size = input<'small' | 'medium' | 'large'>('medium');
  readonly fills = input(false, { transform: booleanAttribute });

  protected readonly form = contentChild(FormRoot);
  /**
   * Whether the form is being submitted. Until that's done, we block all of the popup's content and its projected
   * footer buttons, because elements outside the form may change the entries too.
   */
  protected readonly isSending = computed(() => !!this.form()?.fieldTree()().submitting());

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const findModal = () => element.closest('ion-modal');
    afterRenderEffect(() => {
      const isFormEnabled = this.form() && !this.form()!.fieldTree()().disabled();
      const modal = findModal();
      // Fields can't be focused while their record is loading, so wait until the form is enabled.
      if (isFormEnabled && modal) focusFieldOfOverlay(modal);
    });
    afterRenderEffect(() => {
      const isSending = this.isSending();
      for (const part of element.querySelectorAll<HTMLElement>('footer > [foot]')) part.inert = isSending;
    });
    afterRenderEffect(() => {
      const dialog = findModal()?.shadowRoot?.querySelector('[role=dialog]');
      dialog?.setAttribute('aria-label', this.heading());
    });
  }
}
