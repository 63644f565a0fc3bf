import { inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationSkipped, NavigationStart, Router } from '@angular/router';
import { Dialogs } from '@app/services/dialogs';
import { phoneLayout } from '@app/services/phone/device';
import { doubleClickTime } from '@app/services/second-clicks';
import { SideMenu } from '@app/services/side-menu';

interface DismissResult<T> {
  role?: string;
  data?: T;
}

interface Overlay extends HTMLElement {
  present(): Promise<void>;
  dismiss(data?: unknown, role?: string): Promise<boolean>;
  onDidDismiss<T>(): Promise<DismissResult<T>>;
}

/**
 * Whether a control can be used. A button that was just disabled keeps the focus for a moment, but ignores all keys.
 */
export const isEnabled = (control: Element | null) => !(control as HTMLIonButtonElement | null)?.disabled;

interface OpenOverlay {
  key: unknown;
  overlay: Overlay;
  /** When the overlay finished opening; `undefined` until then. */
  presentedAt?: number;
  closesOnNavigation: (navigation: NavigationStart) => boolean;
}

/** Opens popups, questions and menus one after the other, and closes them when the user leaves the page. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  private readonly sideMenu = inject(SideMenu);
  /** Keys of the overlays that are about to open. */
  private readonly openingKeys = new Set<unknown>();
  private readonly openOverlays: OpenOverlay[] = [];
  /** The router's number of the current history entry. */
  private historyPosition = 0;
  /** When the browser's back button was last pressed. */
  private lastBackPress = -Infinity;
  /**
   * Returns whether a navigation must not continue, because it would lose unsaved entries. `UnsavedPageChanges` sets
   * this function, which then asks the user for confirmation.
   */
  blockNavigation = (_navigation: NavigationStart) => false;
  /**
   * Resolves when the last overlay has finished opening, or was closed. The next overlay waits for it, because an
   * overlay takes the focus when it has finished opening, even from another one on top of it.
   */
  private lastOpening: Promise<unknown> = Promise.resolve();

  constructor() {
    this.router.events.subscribe(event => {
      if (event instanceof NavigationStart || event instanceof NavigationEnd || event instanceof NavigationSkipped)
        this.followHistory(event);
      if (event instanceof NavigationStart) this.handleNavigation(event);
    });
  }

  /**
   * Opens an overlay and resolves when it is closed. When the user leaves the page, the overlay closes if
   * `closesOnNavigation` returns `true`. Calls with the same `key` are ignored while the overlay opens and shortly
   * after, since they come from a double click.
   */
  async show<T>(
    key: unknown,
    create: () => Promise<Overlay>,
    closesOnNavigation: (navigation: NavigationStart) => boolean,
  ): Promise<DismissResult<T>> {
    if (this.isOpeningOrJustOpened(key)) return {};
    this.openingKeys.add(key);
    try {
      await this.dialogs.alertClosed;
      await this.lastOpening;

      const overlay = await create();
      const openOverlay: OpenOverlay = { key, overlay, closesOnNavigation };
      const dismissed = this.trackUntilDismissed<T>(openOverlay);

      // Remember the field that the user is in, because Ionic moves the focus to an alert when it has opened.
      let lastFocusedField: HTMLElement | undefined;
      overlay.addEventListener('focusin', ({ target }) => {
        if (target instanceof HTMLInputElement) lastFocusedField = target;
      });
      const presented = overlay.present();
      const presentedOrDismissed = Promise.race([presented, dismissed]);
      // If this overlay fails to open, the next one must still open.
      this.lastOpening = presentedOrDismissed.catch(() => undefined);
      await presented;
      openOverlay.presentedAt = performance.now();
      focusFieldOfOverlay(overlay, lastFocusedField);
      return dismissed;
    } finally {
      this.openingKeys.delete(key);
    }
  }

  /** Keeps an overlay in `openOverlays` until it is dismissed, and returns the result. */
  private trackUntilDismissed<T>(openOverlay: OpenOverlay) {
    this.openOverlays.push(openOverlay);
    const forgetOverlay = () => this.openOverlays.splice(this.openOverlays.indexOf(openOverlay), 1);
    return openOverlay.overlay.onDidDismiss<T>().finally(forgetOverlay);
  }

  private isOpeningOrJustOpened(key: unknown) {
    if (this.openingKeys.has(key)) return true;
    const overlaysWithKey = this.openOverlays.filter(overlay => overlay.key === key);
    return overlaysWithKey.some(({ presentedAt = -Infinity }) => performance.now() - presentedAt < doubleClickTime);
  }

  /**
   * Waits until everything on top of the element is closed, and returns whether the focus was lost because the focused
   * control has been removed or disabled.
   */
  async hasLostFocus(element: Element): Promise<boolean> {
    await this.dialogs.alertClosed;
    const focused = document.activeElement;
    const focusedOverlay = focused?.closest<Overlay>('ion-modal, ion-loading');
    const isCovered = focusedOverlay && !focusedOverlay.contains(element);
    if (isCovered) {
      await focusedOverlay.onDidDismiss();
      return this.hasLostFocus(element);
    }
    // Browsers move the focus to the body if the focused control is removed.
    return !focused || focused === document.body || !isEnabled(focused);
  }

  /**
   * The back button closes what is on top of the page, as on phones. Other navigation closes all overlays of the page.
   */
  private handleNavigation(navigation: NavigationStart) {
    const isBackButton = navigation.navigationTrigger === 'popstate' && !!navigation.restoredState;
    const staysOnPage = isBackButton && this.closeTopLayer();
    if (staysOnPage) return;
    if (this.blockNavigation(navigation)) return;
    for (const { overlay, closesOnNavigation } of this.openOverlays)
      if (closesOnNavigation(navigation)) void overlay.dismiss();
  }

  /**
   * Updates `historyPosition`, and numbers the entry of a typed URL. The router only does so after the page has opened,
   * but it needs the number to return to the previous entry if the navigation is cancelled.
   */
  private followHistory({ id }: NavigationStart | NavigationEnd | NavigationSkipped) {
    const position = getHistoryPosition(history.state);
    this.historyPosition = position ?? this.historyPosition + 1;
    if (position === undefined) history.replaceState({ navigationId: id, ɵrouterPageId: this.historyPosition }, '');
  }

  /** Whether a skipped navigation came from Back or Forward, not from a click or a typed URL. */
  isBackOrForward({ id }: NavigationSkipped) {
    const isByBrowser = this.router.currentNavigation()?.trigger === 'popstate';
    // `followHistory` has given the entry of a typed URL the id of its navigation. Other entries have an older id.
    const isTypedUrl = (history.state as { navigationId: number }).navigationId === id;
    return isByBrowser && !isTypedUrl;
  }

  /**
   * Closes the topmost element that covers the page, instead of leaving the page with the back button. Returns `false`
   * if nothing covers the page.
   */
  private closeTopLayer() {
    const previousBackPress = this.lastBackPress;
    this.lastBackPress = performance.now();
    const topLayer = this.findTopLayer();
    if (!topLayer) return false;
    this.router.currentNavigation()!.abort();
    if (!this.hasOpenedSince(previousBackPress)) topLayer.close();
    return true;
  }

  /**
   * Whether the topmost overlay has opened after the first press of a double press of the back button. The second press
   * must not close it, because the user has not seen it yet.
   */
  private hasOpenedSince(previousBackPress: number) {
    const isDoublePress = performance.now() - previousBackPress < doubleClickTime;
    const topOverlay = this.openOverlays.at(-1);
    if (!isDoublePress || !topOverlay) return false;
    const wasOpenBefore = topOverlay.presentedAt! < previousBackPress;
    return !wasOpenBefore;
  }

  /** Returns the topmost element that covers the page, such as a message, a popup or the side menu. */
  private findTopLayer(): { close: () => unknown } | undefined {
    const { dialogs, sideMenu } = this;
    if (dialogs.currentAlert) return { close: () => dialogs.closeAlert() };
    // The loader can't be closed: the page has to handle the response.
    if (dialogs.isLoading) return { close: () => undefined };
    const overlay = this.openOverlays.at(-1)?.overlay;
    if (overlay) return { close: () => overlay.dismiss(undefined, 'backdrop') };
    if (sideMenu.open()) return { close: () => sideMenu.open.set(false) };
    // Some screens have dialogs of their own, such as the actions of a vehicle.
    const dialog = document.querySelector<HTMLDialogElement>('dialog[open]');
    return dialog ? { close: () => dialog.close() } : undefined;
  }
}

/** Returns the router's number of a history entry, or `undefined` if the entry has none. */
export const getHistoryPosition = (state: unknown) => (state as { ɵrouterPageId?: number } | null)?.ɵrouterPageId;

/**
 * Focuses the field that the user was in, or otherwise the first one, so that the user can type at once. On phones, the
 * first field isn't focused, because the keyboard would cover the overlay.
 */
export function focusFieldOfOverlay(overlay: HTMLElement, lastFocusedField?: HTMLElement) {
  if (overlay.querySelector(':is(input, select, textarea, button, ion-button):focus')) return;
  if (lastFocusedField) lastFocusedField.focus();
  else if (!phoneLayout.matches) focusFirstField(overlay);
}

/**
 * Focuses the first field of a form. If there is none, focuses the search box of a list to choose from. The search form
 * of a map only counts if there is no other form, even if that form is disabled while its record loads.
 */
export function focusFirstField(container: HTMLElement) {
  const findUsableField = (selector: string) =>
    [...container.querySelectorAll<HTMLElement>(`:is(${selector}):enabled:not([readonly])`)].find(field =>
      field.checkVisibility(),
    );
  const entryForm = 'form:not([role=search])';
  const form = container.querySelector(entryForm) ? entryForm : 'form';
  const formField = findUsableField(`:is(${form}, .alert-input-group) :is(input:not([type=file]), select, textarea)`);
  const fieldToFocus = formField ?? findUsableField('[type=search]:not([role=search] *)');
  fieldToFocus?.focus();
}
