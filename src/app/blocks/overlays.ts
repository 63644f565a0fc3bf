import { inject, Injectable } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { Dialogs } from '@app/services/dialogs';
import { phoneLayout } from '@app/services/phone/device';
import { doubleClickTime } from '@app/services/second-clicks';
import { SideMenu } from '@app/services/side-menu';

interface Outcome<T> {
  role?: string;
  data?: T;
}

interface Overlay extends HTMLElement {
  present(): Promise<void>;
  dismiss(data?: unknown, role?: string): Promise<boolean>;
  onDidDismiss<T>(): Promise<Outcome<T>>;
}

/** What has to wait keeps the focus for a moment, and takes no key. */
export const isEnabled = (control: Element | null) => !(control as HTMLIonButtonElement | null)?.disabled;

interface Shown {
  name: unknown;
  overlay: Overlay;
  /** When it had come. */
  since?: number;
  follows: (way: NavigationStart) => boolean;
}

/** Lays popups and questions over the page that they belong to. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  private readonly sideMenu = inject(SideMenu);
  private readonly arriving = new Set<unknown>();
  private readonly shown: Shown[] = [];
  /** When the back button was last pressed. */
  private steppedAt = -Infinity;
  /** Whether the page beneath keeps whoever is leaving it, since he has to be asked first. */
  blockNavigation = (_way: NavigationStart) => false;
  /** Resolves when the last one has come, or gone. When it has come it takes the keyboard, also from what lies over it. */
  private come: Promise<unknown> = Promise.resolve();

  constructor() {
    this.router.events.subscribe(event => event instanceof NavigationStart && this.leave(event));
  }

  /**
   * Resolves when the overlay has gone, which it does with its page, if `follows` says so. While it is on its way or has
   * just come, the second half of a double click asks for the same `name` again, and gets nothing.
   */
  async show<T>(
    name: unknown,
    create: () => Promise<Overlay>,
    follows: (way: NavigationStart) => boolean,
  ): Promise<Outcome<T>> {
    const hasJustCome = (shown: Shown) => shown.name === name && performance.now() - shown.since! < doubleClickTime;
    if (this.arriving.has(name) || this.shown.some(hasJustCome)) return {};
    this.arriving.add(name);
    try {
      await this.dialogs.messageClosed;
      await this.come;
      const overlay = await create();
      const entry: Shown = { name, overlay, follows };
      this.shown.push(entry);
      const gone = overlay.onDidDismiss<T>().finally(() => this.shown.splice(this.shown.indexOf(entry), 1));
      const coming = overlay.present();
      this.come = Promise.race([coming, gone]).catch(() => undefined);
      await coming;
      entry.since = performance.now();
      focusField(overlay);
      return gone;
    } finally {
      this.arriving.delete(name);
    }
  }

  /**
   * Tells, once all that lies over this place has been read and left, whether the keyboard has nothing to go on from: what
   * was pressed is gone, or has to wait.
   */
  async hasLostFocus(place: Element): Promise<boolean> {
    await this.dialogs.messageClosed;
    const at = document.activeElement;
    const above = at?.closest<Overlay>('ion-modal, ion-loading');
    if (!above || above.contains(place)) return !at || at === document.body || !isEnabled(at);
    await above.onDidDismiss();
    return this.hasLostFocus(place);
  }

  /**
   * The browser's back button leaves what lies on top, a message too, as the phone's does, and the page stays. Nothing
   * leaves the loader: what follows the answer belongs to this page.
   */
  private leave(way: NavigationStart) {
    const isStepBack = way.navigationTrigger === 'popstate' && way.restoredState;
    const close = isStepBack && this.topmost();
    const { steppedAt } = this;
    if (isStepBack) this.steppedAt = performance.now();
    if (close) {
      this.router.currentNavigation()!.abort();
      // Whoever presses the button twice has not seen yet what the first press has brought.
      const last = this.shown.at(-1);
      const hasJustCome = last && !(last.since! < steppedAt) && performance.now() - steppedAt < doubleClickTime;
      if (!hasJustCome) close();
    } else if (!this.blockNavigation(way)) {
      for (const { overlay, follows } of this.shown) if (follows(way)) void overlay.dismiss();
    }
  }

  /** What closes the topmost of all that lies over the page. */
  private topmost(): (() => unknown) | undefined {
    const { dialogs, sideMenu } = this;
    if (dialogs.openMessage) return () => dialogs.closeMessage();
    if (dialogs.isLoading) return () => undefined;
    const overlay = this.shown.at(-1)?.overlay;
    if (overlay) return () => overlay.dismiss(undefined, 'backdrop');
    if (sideMenu.open()) return () => sideMenu.open.set(false);
    // A screen's own, like the actions of a vehicle.
    const dialog = document.querySelector<HTMLDialogElement>('dialog[open]');
    return dialog ? () => dialog.close() : undefined;
  }
}

/** Whoever opens something can type at once; but a phone's keyboard would cover half of it. */
export function focusField(overlay: HTMLElement) {
  if (phoneLayout.matches || overlay.querySelector(':is(input, select, textarea, button, ion-button):focus')) return;
  focusFirstField(overlay);
}

/**
 * Of a form, or else the search of a list to choose from. Whoever came to read a list finds its search box himself. A
 * map's search is a form too, but beside another one, which may still wait for its record, nobody begins there.
 */
export function focusFirstField(place: HTMLElement) {
  const entries = 'form:not([role=search])';
  const form = place.querySelector(entries) ? entries : 'form';
  const first = (fields: string) =>
    [...place.querySelectorAll<HTMLElement>(`:is(${fields}):enabled:not([readonly])`)].find(field =>
      field.checkVisibility(),
    );
  const inForm = first(`:is(${form}, .alert-input-group) :is(input:not([type=file]), select, textarea)`);
  (inForm ?? first('[type=search]:not([role=search] *)'))?.focus();
}
