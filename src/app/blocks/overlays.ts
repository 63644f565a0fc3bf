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
 * Whether a control is enabled. Even the focused one may not be: a button that has just been disabled keeps the focus
 * for a moment, but ignores all keys.
 */
export const isEnabled = (control: Element | null) => !(control as HTMLIonButtonElement | null)?.disabled;

interface OpenOverlay {
  key: unknown;
  overlay: Overlay;
  /** When the overlay finished opening, as a `performance.now()` time. `undefined` until then. */
  presentedAt?: number;
  closesOnNavigation: (navigation: NavigationStart) => boolean;
}

/**
 * Opens popups, prompts and menus in turn, so that each one has finished opening before the next one starts. Closes
 * them when the user leaves the page.
 */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  private readonly sideMenu = inject(SideMenu);
  /** Keys of the overlays that haven't finished opening. */
  private readonly openingKeys = new Set<unknown>();
  private readonly openOverlays: OpenOverlay[] = [];
  /** Number of the current history entry, as counted by the router. */
  private historyPosition = 0;
  /** Whether the latest `popstate` event came from a typed URL, not from Back or Forward. */
  private isTypedUrl = false;
  /** When the browser's back or forward button was last pressed. */
  private lastBackPress = -Infinity;
  /**
   * Returns whether a navigation was blocked because it would discard unsaved entries. `UnsavedPageChanges` replaces
   * this function with one that cancels the navigation and asks the user whether to leave.
   */
  blockNavigation = (_navigation: NavigationStart) => false;
  /**
   * Resolves once the latest overlay has either finished opening or been closed. The next overlay waits for this,
   * because an overlay grabs the focus when it finishes opening, even from another one on top of it.
   */
  private lastOpening: Promise<unknown> = Promise.resolve();

  constructor() {
    // Number the history entry of a typed URL right away, because the router only starts to open that URL a moment
    // later. Until then, an earlier navigation may still finish, or the user may type another URL.
    addEventListener('popstate', ({ state }) => {
      this.isTypedUrl = getHistoryPosition(state) === undefined;
      this.followHistory();
    });
    this.router.events.subscribe(event => {
      if (event instanceof NavigationStart || event instanceof NavigationEnd || event instanceof NavigationSkipped)
        this.followHistory();
      if (event instanceof NavigationStart) this.handleNavigation(event);
    });
  }

  /**
   * Opens an overlay and resolves once it's closed. If the user leaves the page, the overlay closes, provided that
   * `closesOnNavigation` returns `true`. Further calls with the same `key` are ignored while the overlay is opening and
   * shortly afterwards, because they come from a double click.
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

      // When an alert has opened, Ionic moves the focus to the alert itself. Remember which field the user is in, so
      // that we can return the focus to it.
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
   * Waits until any message, popup or loader on top of the element has closed. Then returns whether the focus was lost,
   * for example because the focused control has been removed or disabled.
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
   * The browser's back button closes whatever is on top of the page, as it does on phones, and so does the forward
   * button. Any other navigation closes the page's overlays, unless the navigation is blocked or `closesOnNavigation`
   * keeps them open.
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
   * Keeps `historyPosition` up to date. If the user has typed a URL, also numbers its history entry. The router only
   * does that once the page has opened, but it needs the number earlier, to return to the previous entry if the
   * navigation is cancelled.
   */
  private followHistory() {
    const position = getHistoryPosition(history.state);
    this.historyPosition = position ?? this.historyPosition + 1;
    // Any `navigationId` will do. Without one, the router would think that the URL was typed again when the user goes
    // back to this entry.
    if (position === undefined) history.replaceState({ navigationId: 1, ɵrouterPageId: this.historyPosition }, '');
  }

  /** Whether the current navigation came from Back or Forward, not from a click or a typed URL. */
  isBackOrForward() {
    return this.router.currentNavigation()?.trigger === 'popstate' && !this.isTypedUrl;
  }

  /**
   * Makes the back button close whatever is on top of the page instead of leaving the page. Returns `false` if nothing
   * covers the page.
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
   * Whether the user has double-pressed the back button, and the topmost overlay opened after the first press. The
   * second press must not close that overlay, because the user hasn't seen it yet.
   */
  private hasOpenedSince(previousBackPress: number) {
    const isDoublePress = performance.now() - previousBackPress < doubleClickTime;
    const topOverlay = this.openOverlays.at(-1);
    if (!isDoublePress || !topOverlay) return false;
    const wasOpenBefore = topOverlay.presentedAt! < previousBackPress;
    return !wasOpenBefore;
  }

  /**
   * Finds the topmost layer that covers the page, such as a message, a popup or the side menu, and returns a way to
   * close it.
   */
  private findTopLayer(): { close: () => unknown } | undefined {
    const { dialogs, sideMenu } = this;
    if (dialogs.currentAlert) return { close: () => dialogs.closeAlert() };
    // Users can't close the loader, because the page still has to handle the response.
    if (dialogs.isLoading) return { close: () => undefined };
    const overlay = this.openOverlays.at(-1)?.overlay;
    if (overlay) return { close: () => overlay.dismiss(undefined, 'backdrop') };
    if (sideMenu.open()) return { close: () => sideMenu.open.set(false) };
    // Native dialogs, such as the sheet with a vehicle's actions, aren't in `openOverlays`.
    const dialog = document.querySelector<HTMLDialogElement>('dialog[open]');
    return dialog ? { close: () => dialog.close() } : undefined;
  }
}

/** Returns the number that the router uses for a history entry, or `undefined` if the entry has none. */
export const getHistoryPosition = (state: unknown) => (state as { ɵrouterPageId?: number } | null)?.ɵrouterPageId;

/**
 * Focuses the field that the user was in, or else the first one, so that the user can start typing right away. On
 * phones, we don't focus the first field, because the keyboard would cover the overlay.
 */
export function focusFieldOfOverlay(overlay: HTMLElement, lastFocusedField?: HTMLElement) {
  if (overlay.querySelector(':is(input, select, textarea, button, ion-button):focus')) return;
  if (lastFocusedField) lastFocusedField.focus();
  else if (!phoneLayout.matches) focusFirstField(overlay);
}

/**
 * Focuses the first usable field of a form. If there is none, focuses a search box, such as the one above a list of
 * choices. Skips a map's search form if there's another form, even if that one is still disabled because its record is
 * loading.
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
