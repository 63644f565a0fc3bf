import { Component, computed, input } from '@angular/core';
import { FieldTree } from '@angular/forms/signals';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { listResource, choicesByKeyResource, mapResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { ProviderProduct, buildProductsRequest } from './provider-products';

/** Action and product fields for provider invoices and bills. Choosing an action loads its products. */
@Component({
  selector: 'app-billed-product',
  imports: [recordParts],
  template: `
    @let entries = fields();
    <app-choice-field label="Action" [choices]="actions" [formField]="entries.actionname" />
    <app-choice-field
      label="Product"
      [class.none]="!mayHaveProducts()"
      [choices]="products"
      [dependsOn]="entries.actionname"
      [formField]="entries.productname"
    />
    @if (products.loaded() && !mayHaveProducts()) {
      <p role="status">This action has no products yet.</p>
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    .none {
      display: none;
    }

    p {
      align-self: end;
      padding-bottom: 10px;
      color: var(--ink-soft);
    }
  `,
})
export class BilledProductComponent {
  readonly fields = input.required<FieldTree<{ actionname: string; productname: string }>>();

  protected readonly actions = choicesByKeyResource(() => get('/sensorise/getSensoriseActionDetails'), 'actionname');
  protected readonly products = mapResource(
    listResource<ProviderProduct>(() => {
      const action = this.fields().actionname().value();
      return action ? buildProductsRequest(action) : undefined;
    }),
    products => products.map(({ productname }) => productname),
  );
  /** Whether the action has products. Also `true` while they're loading or if they failed to load. */
  protected readonly mayHaveProducts = computed(
    () => this.products.value().length > 0 || this.products.loading() || this.products.failed(),
  );
}
