import { createComponent, DOCUMENT, inject, Injectable, Type } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { Capacitor } from '@capacitor/core';
import { isObservable, Observable } from 'rxjs';
import { Dialogs } from '@app/services/dialogs';
import { saveDocument } from '@app/services/phone/files';
import { share } from '@app/services/phone/share';
import { ServerActions } from '../server-actions';
import { InputsOf } from '../popup/popups';

/** Prints a component on its own, without the rest of the page or the app's global styles. */
@Injectable({ providedIn: 'root' })
export class Printing {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private isPrinting = false;

  /**
   * Opens the browser's print dialog for a component. The phone app can't print, so it shares an HTML file instead.
   * Returns `false` if the browser blocked the print window, the inputs failed to load, or a previous call is still
   * running.
   *
   * Call this directly in the click handler, because browsers block windows that open later. If the inputs still have
   * to load, pass an observable.
   */
  async print<C>(
    title: string,
    component: Type<C>,
    inputs: Observable<InputsOf<C> | null> | InputsOf<C>,
    windowFeatures = 'width=800,height=700',
  ) {
    if (this.isPrinting) return false;
    const isPhoneApp = Capacitor.isNativePlatform();
    const printWindow = isPhoneApp ? null : open('', '_blank', windowFeatures);
    const isWindowBlocked = !isPhoneApp && !printWindow;
    if (isWindowBlocked) return this.showError('The browser blocked the print window. Please allow pop-ups.');
    this.isPrinting = true;
    try {
      const loadedInputs = isObservable(inputs) ? await this.serverActions.withLoader(inputs) : inputs;
      const hasFailedToLoad = !loadedInputs;
      if (hasFailedToLoad) {
        printWindow?.close();
        return this.showError('Nothing was printed: the server did not answer. Please try again.');
      }
      const page = printWindow?.document ?? document.implementation.createHTMLDocument();
      page.title = title;
      await renderComponent(page, component, loadedInputs);
      if (printWindow) await printAfterImages(printWindow);
      else await shareFile(page, `${title}.html`);
      return true;
    } catch (error) {
      printWindow?.close();
      throw error;
    } finally {
      this.isPrinting = false;
    }
  }

  /** Returns `false`, so that `print` can return the result directly. */
  private showError(message: string) {
    void this.dialogs.showAlert(message, 'error');
    return false;
  }
}

async function printAfterImages(printWindow: Window) {
  const imagesLoaded = Promise.all(
    [...printWindow.document.images].map(image => image.decode().catch(() => undefined)),
  );
  // If the user closes the window early, its images never finish loading.
  const windowClosed = new Promise(resolve => printWindow.addEventListener('pagehide', resolve));
  await Promise.race([imagesLoaded, windowClosed]);
  printWindow.print();
}

async function shareFile({ documentElement }: Document, name: string) {
  const content = new Blob(['<!doctype html><meta charset="utf-8">', documentElement.outerHTML]);
  await share({ title: name, files: [await saveDocument(content, name)] });
}

/**
 * Renders a component into another document. This takes a separate Angular application, or the component's styles would
 * end up in the wrong document.
 */
async function renderComponent<C>(page: Document, component: Type<C>, inputs: InputsOf<C>) {
  const { injector } = await createApplication({ providers: [{ provide: DOCUMENT, useValue: page }] });
  const hostElement = page.body.appendChild(page.createElement('main'));
  const componentRef = createComponent(component, { environmentInjector: injector, hostElement });
  for (const [name, value] of Object.entries(inputs)) componentRef.setInput(name, value);
  componentRef.changeDetectorRef.detectChanges();
}
