import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { serverResource } from '@app/services/server-resource';
import { get, serverUrl, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { buildAuthorFields, buildOwnerFields } from '../../shared/record-fields';
import { companyCurrencyResource } from '../company-currency';
import { Currency, parseCurrencies } from '../currency';

/** Shows the company's currency, or lets the user choose one if it isn't set yet. Once saved, it can't be changed. */
@Component({
  selector: 'app-currency-settings',
  imports: [ResourceStatusComponent, ChoiceFieldComponent, formParts, IonButton, IonIcon, PageComponent],
  template: `
    <app-page width="form" heading="Currency">
      <app-resource-status [resource]="companyCurrency">
        @if (companyCurrency.value().currencycode) {
          <div class="panel current">
            <ion-icon class="tinted" name="wallet-outline" aria-hidden="true" />
            <h2>{{ companyCurrency.value().currency }}</h2>
            <p>All expenses and incomes are recorded in this currency.</p>
          </div>
        } @else {
          <form class="panel" [formRoot]="currencyForm">
            <app-choice-field
              label="Currency"
              hint="All expenses and incomes are recorded in this currency. It can’t be changed later."
              [choices]="currencies"
              [textOf]="formatCurrency"
              [formField]="currencyForm"
            />
            <ion-button type="submit" [disabled]="companyCurrency.failed()">Submit</ion-button>
          </form>
        }
      </app-resource-status>
    </app-page>
  `,
  styles: `
    .panel {
      display: grid;
      justify-items: start;
      gap: 16px;
    }

    .current {
      grid-template-columns: auto 1fr;
      gap: 4px 16px;
      padding: 24px;
    }

    ion-icon {
      grid-row: span 2;
    }

    app-choice-field {
      width: min(var(--width-field), 100%);
    }

    p {
      color: var(--ink-soft);
    }
  `,
})
export class CurrencySettingsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly companyCurrency = companyCurrencyResource();
  protected readonly currencies = serverResource(
    () => this.server.loadParsed(get(serverUrl('fmsUrl', '/currency/getFmsAllCurrency')), parseCurrencies),
    [],
  );
  protected readonly formatCurrency = ({ currency, currencycode }: Currency) =>
    currency === currencycode ? currency : `${currency} (${currencycode})`;

  private readonly selectedCurrency = signal<Currency | undefined>(undefined);
  protected readonly currencyForm = form(this.selectedCurrency, currency => required(currency), {
    submission: { action: () => this.save() },
  });

  private async save() {
    const isUpToDate = await this.serverActions.ensureFresh(this.companyCurrency);
    if (!isUpToDate) return;
    // The currency can only be set once. If another user got there first, don't save: the page already shows their
    // choice.
    const wasSetByAnotherUser = !!this.companyCurrency.value().currencycode;
    if (wasSetByAnotherUser) return;

    const user = this.session.user();
    const currencySettings = {
      ...buildOwnerFields(user),
      code: this.selectedCurrency()?.currencycode,
      ...buildAuthorFields(user, 'created'),
    };
    const request = post(serverUrl('fmsUrl', '/currency/fmsSaveCurrencySettings'), currencySettings);
    const isSaved = await this.serverActions.submit(request, {
      successResponse: { 'Currency Saved Successfully': 'Currency Added Succesfully' },
      refusalMessages: 'Please Contact Support Team',
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (isSaved) this.currencyForm().reset();
    this.companyCurrency.reload();
  }
}
