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
import { Reply, Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';

/** How long the loader may cover the page, in milliseconds. The provider can take longer than that to respond. */
const maxLoaderDuration = 8000;

const iccidLength = 20;

/** A card's status. `message` is "success", or explains why there's no status. */
interface StatusResponse {
  message: string;
}

/** Lets users look up a card's status with the provider. */
@Component({
  selector: 'app-iccid-details',
  imports: [RecordDetailsComponent, FocusFirstEmpty, formParts, IonButton, NodataImageComponent, PageComponent],
  template: `
    <app-page heading="ICCID status">
      <form appFocusFirstEmpty class="tool" ignoreUnsaved [formRoot]="searchForm">
        <app-input label="ICCID" placeholder="ICCID" inputmode="numeric" [formField]="searchForm.iccidno" />
        <ion-button class="tool" type="submit" fill="outline">Search</ion-button>
      </form>
      @if (status(); as status) {
        <section class="panel" role="status"><app-record-details [record]="status" /></section>
      } @else {
        <app-nodata-image>{{
          pendingReply() ? 'The provider has not answered yet.' : 'Search for an ICCID to see the status of its card.'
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

  private readonly entries = signal({ iccidno: '' });
  protected readonly searchForm = form(this.entries, { submission: { action: async () => void this.loadStatus() } });
  protected readonly status = signal<object | undefined>(undefined);
  /** The reply we're waiting for, if any. Replies to earlier searches are ignored. */
  protected readonly pendingReply = signal<Promise<unknown> | undefined>(undefined);

  private async loadStatus() {
    const { iccidno } = this.entries();
    this.status.set(undefined);
    this.pendingReply.set(undefined);
    if (iccidno.length !== iccidLength) return this.showRefusal('Please Check the Iccid Number');

    const request = get('/sensorise/getSensoriseICCIDStatus', { companyid: this.companyId, iccidno });
    const pendingReply = firstValueFrom(this.server.send<StatusResponse>(request));
    this.pendingReply.set(pendingReply);
    await this.serverActions.withLoader(race(pendingReply, timer(maxLoaderDuration)));
    const reply = await pendingReply;
    const hasNewSearchStarted = this.pendingReply() !== pendingReply;
    if (hasNewSearchStarted || this.destroyRef.destroyed) return;
    this.pendingReply.set(undefined);
    this.showReply(reply);
  }

  private showReply(reply: Reply<StatusResponse>) {
    if (reply.value === undefined) return void this.dialogs.presentNoResponse();
    // For an unknown card, the provider returns an empty record or `null`.
    if (!reply.isUsable) return this.showRefusal('Invalid Iccid Number');
    if (reply.text !== 'success') return this.showRefusal(htmlToText(reply.text) || 'Invalid Iccid Number');
    const { message: _, ...status } = reply.value;
    this.status.set(status);
  }

  private showRefusal(reason: string) {
    void this.dialogs.showAlert(reason, 'error', 'Alert!');
  }
}
