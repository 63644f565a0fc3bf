import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Popup } from './popup';

/**
 * Provider for popups that also have a URL of their own. If the popup was opened by its URL, closing it returns to the
 * previous page.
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
