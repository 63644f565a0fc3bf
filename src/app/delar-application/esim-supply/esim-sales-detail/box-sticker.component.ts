import { Component, computed, input } from '@angular/core';
import { QrCodeComponent } from '@app/blocks/qr-code/qr-code.component';
import { environment } from '@env/environment';
import { BoxedDevice } from '../boxes';

export interface StickerBox {
  sno: number;
  /** The box number. */
  serialno: string;
  /** The box's old number. Some servers send this and `serialno` as numbers instead of strings. */
  boxno: string;
  boxquantity: number;
}

/** A manufacturer's old box numbers all start with the same 13 characters, which the sticker leaves out. */
const commonPrefixLength = 13;

/** Maximum height of the two device columns, in points. Anything taller might not fit on the sheet. */
const maxColumnHeight = 562.5;
/** Must match the list's `line-height` in the CSS file. */
const lineHeight = 1.25;
/** In points. */
const maxFontSize = 11;

/** Printable sticker for a box, with its numbers and devices. Sized to fit on one sheet of paper. */
@Component({
  selector: 'app-box-sticker',
  imports: [QrCodeComponent],
  template: `
    <header>
      <div>
        <h1>{{ box().serialno }}</h1>
        @if (previousNumber(); as number) {
          <p>Old box number …{{ number }}</p>
        }
        <p>Quantity {{ box().boxquantity }}</p>
        <address>{{ address }}</address>
      </div>
      <app-qr-code [text]="'' + box().serialno" />
    </header>
    <ol [style.font-size.pt]="deviceFontSize()">
      @for (device of devices(); track $index) {
        <li>
          <b>{{ device.imei }}</b> {{ device.vltdsno }}
        </li>
      }
    </ol>
  `,
  styleUrl: './box-sticker.component.css',
  host: { id: 'pdf' },
})
export class BoxStickerComponent {
  readonly box = input.required<StickerBox>();
  readonly devices = input.required<readonly BoxedDevice[]>();

  protected readonly previousNumber = computed(() => String(this.box().boxno ?? '').slice(commonPrefixLength));
  /** Font size of the device list, in points. Shrinks for fuller boxes so that all devices fit on the sheet. */
  protected readonly deviceFontSize = computed(() => {
    const linesPerColumn = Math.ceil(this.devices().length / 2);
    return Math.min(maxFontSize, maxColumnHeight / lineHeight / linesPerColumn);
  });
  protected readonly address = environment.stickerAddress;
}
