import { Component, inject } from '@angular/core';
import { NodataImageComponent } from '@app/components/nodata-image/nodata-image.component';
import { Session } from '@app/services/session/session';

/** Tells why a shared trip link shows no vehicle. */
@Component({
  selector: 'app-akmessages',
  imports: [NodataImageComponent],
  template: `
    <app-nodata-image />
    <h1>{{ message }}</h1>
  `,
  styles: `
    :host {
      display: grid;
      height: 100%;
      align-content: center;
      justify-items: center;
      gap: 24px;
      padding: 16px;
      text-align: center;
    }

    h1 {
      font-size: 20px;
      font-weight: 600;
      line-height: 28px;
    }
  `,
})
export class AkmessagesComponent {
  private readonly session = inject(Session);

  /** For users, the session holds their start page instead. */
  protected readonly message =
    (history.state as { message?: string } | null)?.message ??
    (this.session.text('login') === 'true' ? '' : this.session.text('inItPage'));
}
