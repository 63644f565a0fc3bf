import { Component, computed, input } from '@angular/core';
import { QrCodeComponent } from '@app/blocks/qr-code/qr-code.component';
import { environment } from '@env/environment';
import { BoxedDevice } from '../boxes';

export interface StickerBox {
  sno: number;
  /** The box's number. */
  serialno: string;
  /** The number that it had before. Both may come without quotes. */
  boxno: string;
  boxquantity: number;
}

/** What is glued on a box: its numbers, and the devices in it. It fills one sheet. */
@Component({
  selector: 'app-box-sticker',
  imports: [QrCodeComponent],
  template: `
    <header>
      <div>
        <h1>{{ box().serialno }}</h1>
        @if (oldNumber(); as number) {
          <p>Old box number …{{ number }}</p>
        }
        <p>Quantity {{ box().boxquantity }}</p>
        <address>{{ address }}</address>
      </div>
      <app-qr-code [text]="'' + box().serialno" />
    </header>
    <ol [style.font-size.pt]="lineSize()">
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

  /** All boxes of a maker begin alike: what tells them apart comes after thirteen characters. */
  protected readonly oldNumber = computed(() => String(this.box().boxno ?? '').slice(13));
  /** Full boxes have smaller lines, in two columns of 200 mm. */
  protected readonly lineSize = computed(() => Math.min(11, 450 / Math.ceil(this.devices().length / 2)));
  protected readonly address = environment.stickerAddress;
}
