import { Component, input } from '@angular/core';
import { PopupComponent } from '@app/blocks/popup/popup.component';

/** Popup that enlarges a picture from a conversation. */
@Component({
  selector: 'app-image-conversation',
  imports: [PopupComponent],
  template: `<app-popup size="large" heading="Picture"><img alt="" [src]="image()" /></app-popup>`,
  styles: 'img { width: 100%; max-height: 76dvh; object-fit: contain }',
})
export class ImageConversationComponent {
  readonly image = input.required<string>();
}
