import { Component, computed, input } from '@angular/core';
import encodeQR from 'qr';

/** A text as a QR code, as large as its element. Being drawn in lines, it stays sharp on paper. */
@Component({
  selector: 'app-qr-code',
  template: `
    @let size = dots().length;
    <svg role="img" shape-rendering="crispEdges" [attr.aria-label]="text()" [attr.viewBox]="'0 0 ' + size + ' ' + size">
      <path [attr.d]="path()" />
    </svg>
  `,
  styles: ':host, svg { display: block; }',
})
export class QrCodeComponent {
  readonly text = input.required<string>();

  protected readonly dots = computed(() => encodeQR(this.text(), 'raw'));
  protected readonly path = computed(() =>
    this.dots()
      .flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
      .join(''),
  );
}
