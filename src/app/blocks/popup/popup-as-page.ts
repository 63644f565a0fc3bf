import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Popup } from './popup';

/** Some popups have an address of their own; closing one there leads back, unless the user has gone elsewhere. */
export const popupAsPage = {
  provide: Popup,
  useFactory: () => {
    const location = inject(Location);
    const router = inject(Router);
    const address = () => router.url.split('?')[0];
    const own = address();
    return new Popup(async () => {
      if (address() === own) location.back();
    });
  },
};
