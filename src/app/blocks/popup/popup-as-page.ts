import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { Popup } from './popup';

/** Some popups have an address of their own; closing one there leads back. */
export const popupAsPage = {
  provide: Popup,
  useFactory: () => {
    const location = inject(Location);
    return new Popup(async () => location.back());
  },
};
