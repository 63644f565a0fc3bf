import { Component, computed, input } from '@angular/core';
import { QrCodeComponent } from '@app/blocks/qr-code/qr-code.component';
import { environment } from '@env/environment';
import { BoxedDevice } from '../boxes';

export interface StickerBox {
  sno: number;
  /** The box number. */
  serialno: string;
  /** The previous box number. Some servers send both box numbers as JSON numbers instead of strings. */
  boxno: string;
  boxquantity: number;
}

/** The printed sticker for a box, with its numbers and its devices. Fills one sheet of paper. */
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

  /** The previous box number without its first 13 characters, which are the same for all boxes of a manufacturer. */
  protected readonly previousNumber = computed(() => String(this.box().boxno ?? '').slice(13));
  /**
   * Font size of the devices in points. Smaller for full boxes, so that all devices fit into two columns with a height
   * of 200 mm.
   */
  protected readonly deviceFontSize = computed(() => Math.min(11, 450 / Math.ceil(this.devices().length / 2)));
  protected readonly address = environment.stickerAddress;
}
