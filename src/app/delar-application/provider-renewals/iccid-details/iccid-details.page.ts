import { Component, DestroyRef, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { firstValueFrom, race, timer } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';

/** How long the loading indicator covers the page, in milliseconds. The provider may take longer. */
const patience = 8000;

/** Loads the status of a card from the provider. */
@Component({
  selector: 'app-iccid-details',
  imports: [RecordDetailsComponent, FocusFirstEmpty, formParts, IonButton, NodataImageComponent, PageComponent],
  template: `
    <app-page heading="ICCID status">
      <form appFocusFirstEmpty class="tool" ignoreUnsaved [formRoot]="search">
        <app-input label="ICCID" placeholder="ICCID" inputmode="numeric" [formField]="search.iccidno" />
        <ion-button class="tool" type="submit" fill="outline">Search</ion-button>
      </form>
      @if (status(); as status) {
        <section class="panel" role="status"><app-record-details [record]="status" /></section>
      } @else {
        <app-nodata-image>{{
          awaited() ? 'The provider has not answered yet.' : 'Search for an ICCID to see the status of its card.'
        }}</app-nodata-image>
      }
    </app-page>
  `,
  styles: `
    form {
      margin-bottom: 16px;
    }

    app-input {
      width: 240px;
    }

    section {
      max-width: var(--width-reading);
    }
  `,
})
export class IccidDetailsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly server = inject(Server);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  private readonly draft = signal({ iccidno: '' });
  protected readonly search = form(this.draft, { submission: { action: async () => void this.find() } });
  protected readonly status = signal<object | undefined>(undefined);
  /** The latest request that is still pending. */
  protected readonly awaited = signal<Promise<unknown> | undefined>(undefined);

  private async find() {
    const { iccidno } = this.draft();
    this.status.set(undefined);
    this.awaited.set(undefined);
    if (iccidno.length !== 20) return this.refuse('Please Check the Iccid Number');
    const request = get('/sensorise/getSensoriseICCIDStatus', { companyid: this.companyId, iccidno });
    const answer = firstValueFrom(this.server.send<{ message: string }>(request));
    this.awaited.set(answer);
    await this.serverActions.withLoader(race(answer, timer(patience)));
    const reply = await answer;
    if (this.awaited() !== answer || this.destroyRef.destroyed) return;
    this.awaited.set(undefined);
    if (reply.value === undefined) return void this.dialogs.presentNoResponse();
    // For an unknown card, the provider returns an empty record or `null`.
    if (!reply.isUsable || reply.text !== 'success')
      return this.refuse((reply.isUsable && htmlToText(reply.text)) || 'Invalid Iccid Number');
    const { message: _, ...details } = reply.value;
    this.status.set(details);
  }

  private refuse(reason: string) {
    void this.dialogs.showConfirm(reason, 'refusal', 'Alert!');
  }
}
