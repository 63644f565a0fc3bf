import { Component, input } from '@angular/core';
import { PopupComponent } from '@app/blocks/popup/popup.component';

/** Popup with an enlarged picture of a conversation. */
@Component({
  selector: 'app-image-conversation',
  imports: [PopupComponent],
  template: `<app-popup size="large" heading="Picture"><img alt="" [src]="image()" /></app-popup>`,
  styles: 'img { width: 100%; max-height: 76dvh; object-fit: contain }',
})
export class ImageConversationComponent {
  readonly image = input.required<string>();
}
