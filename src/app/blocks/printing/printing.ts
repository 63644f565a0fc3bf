import { createComponent, DOCUMENT, inject, Injectable, Type } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { Capacitor } from '@capacitor/core';
import { isObservable, Observable } from 'rxjs';
import { Dialogs } from '@app/services/dialogs';
import { saveDocument } from '@app/services/phone/files';
import { share } from '@app/services/phone/share';
import { ServerActions } from '../server-actions';
import { InputsOf } from '../popup/popups';

/** Prints a component on paper of its own. The component's styles go along, and nothing else of the app. */
@Injectable({ providedIn: 'root' })
export class Printing {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private isPrinting = false;

  /**
   * Browsers open a window only within a click, so this is called there, also when what is printed has still to come
   * from a server. The phone app has no printer, and shares the page. Tells whether something went to paper.
   */
  async open<C>(
    title: string,
    component: Type<C>,
    inputs: Observable<InputsOf<C> | null> | InputsOf<C>,
    size = 'width=800,height=700',
  ) {
    if (this.isPrinting) return false;
    const isPhoneApp = Capacitor.isNativePlatform();
    const paper = isPhoneApp ? undefined : open('', '_blank', size);
    if (paper === null) return this.refuse('The browser blocked the print window. Please allow pop-ups.');
    this.isPrinting = true;
    try {
      const known = isObservable(inputs) ? await this.serverActions.withLoader(inputs) : inputs;
      if (!known) {
        paper?.close();
        return this.refuse('Nothing was printed: the server did not answer. Please try again.');
      }
      const page = paper?.document ?? document.implementation.createHTMLDocument();
      page.title = title;
      await draw(page, component, known);
      if (paper) {
        // Once the window is closed, the browser says nothing more of its pictures.
        const isClosed = new Promise(closed => paper.addEventListener('pagehide', closed));
        await Promise.race([
          Promise.all([...page.images].map(image => image.decode().catch(() => undefined))),
          isClosed,
        ]);
        paper.print();
      } else await shareFile(page, `${title}.html`);
      return true;
    } catch (error) {
      paper?.close();
      throw error;
    } finally {
      this.isPrinting = false;
    }
  }

  private refuse(reason: string) {
    void this.dialogs.showConfirm(reason, 'refusal');
    return false;
  }
}

async function shareFile({ documentElement }: Document, name: string) {
  const content = new Blob(['<!doctype html><meta charset="utf-8">', documentElement.outerHTML]);
  await share({ title: name, files: [await saveDocument(content, name)] });
}

/** An application of its own writes the component's styles into the page that it draws on. */
async function draw<C>(page: Document, component: Type<C>, inputs: InputsOf<C>) {
  const { injector } = await createApplication({ providers: [{ provide: DOCUMENT, useValue: page }] });
  const hostElement = page.body.appendChild(page.createElement('main'));
  const drawn = createComponent(component, { environmentInjector: injector, hostElement });
  for (const [name, value] of Object.entries(inputs)) drawn.setInput(name, value);
  drawn.changeDetectorRef.detectChanges();
}
