import { Component, computed, input } from '@angular/core';
import encodeQR from 'qr';

/** Renders text as a QR code that fills the host element. As an SVG, it stays sharp in print. */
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

  /** The code's dots, row by row. `true` means dark. */
  protected readonly dots = computed(() => encodeQR(this.text(), 'raw'));
  protected readonly path = computed(() =>
    this.dots()
      .flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
      .join(''),
  );
}
