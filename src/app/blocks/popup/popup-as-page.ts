import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Popup } from './popup';

/**
 * Route provider that lets a popup double as a page with its own URL. Closing the popup then returns to the previous
 * page.
 */
export const popupAsPage = {
  provide: Popup,
  useFactory: () => {
    const location = inject(Location);
    const router = inject(Router);
    const getPath = () => router.url.split('?')[0];
    const ownPath = getPath();
    return new Popup(async () => {
      const isStillOpen = getPath() === ownPath;
      if (isStillOpen) location.back();
    });
  },
};
