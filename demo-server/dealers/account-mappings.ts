import type {
  AccountCustomer,
  CustomerMapping,
} from '@app/delar-application/invoicing/zoho-books-customers/zoho-books-customers.page';
import type {
  AccountProduct,
  ProductMapping,
} from '@app/delar-application/invoicing/zoho-books-products/zoho-books-products.page';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import type { World } from '../world.ts';
import { offered } from './service-invoices.ts';

/** Which customers and products of the accounts the dealers and their cards are. */
export function accountMappings({ web }: Routes, world: World) {
  const customers: AccountCustomer[] = [
    ...world.dealers.map(({ name }, i) => ({ customerId: `C-${101 + i}`, customername: name })),
    { customerId: 'C-120', customername: 'Brenk' },
  ];
  const mappedCustomers = customers.slice(0, 4).map(({ customerId, customername }, i): CustomerMapping => ({
    id: i + 1,
    dealername: world.dealers[i].id,
    customerid: customerId,
    customername,
    createdby: i ? manufacturerId : ',',
  }));
  /** The last two share a name. */
  const productsOf = (provider: string): AccountProduct[] => {
    const products = offered(provider).slice(0, 4);
    return [...products, { ...products[3], itemid: `${provider}-10`, rate: '150.75' }];
  };
  for (const serviceprovider of ['Airtel M2M', 'Intalia']) {
    for (const [i, { itemid, itemname, description, rate, purchaserate }] of productsOf(serviceprovider).entries()) {
      world.productMappings.push({
        id: world.productMappings.length + 1,
        dealername: 'north',
        serviceprovider,
        cardstatus: 'Active',
        productid: itemid,
        productname: itemname,
        description: i % 2 ? '' : description,
        purchaserate: i < 4 ? String(purchaserate) : '0.0',
        rate: String(rate),
        validityperiod: ['1 Year', '2 Year', '3 Year', '1 Month', '1 Month'][i],
        createdby: manufacturerId,
      });
    }
  }

  web.get('/esim/getZohoBooksCustomers', () => customers);
  web.get('/esim/getZohoBooksCustomerDetails', () => mappedCustomers);
  web.post<Omit<CustomerMapping, 'createdby'>>('/esim/saveZohoBooksCustomers', ({ query, body }) => {
    const namesake = mappedCustomers.find(({ dealername }) => dealername === body.dealername);
    if (namesake && String(namesake.id) !== body.id) return { message: `${body.dealername} Is Mapped Already` };
    put(mappedCustomers, { ...body, createdby: query.createdby });
    return { message: 'Zoho Book Customer Details Saved Successfully' };
  });

  web.get('/esim/getZohoBooksProducts', ({ query }) => productsOf(query.serviceprovider));
  web.get('/esim/getZohoBooksProductsDetails', () => world.productMappings);
  web.post<Omit<ProductMapping, 'createdby'>>('/esim/saveZohoBooksProducts', ({ query, body }) => {
    if (!(Number(body.rate) >= 0)) return { message: 'Invalid Rate' };
    put(world.productMappings, { ...body, createdby: query.createdby });
    return { message: 'Zoho Book Product Details Saved Successfully' };
  });
  web.post<Omit<ProductMapping, 'id' | 'dealername' | 'createdby'>[]>(
    '/esim/saveZohoBooksBulkProducts',
    ({ query: { createdby, dealername }, body }) => {
      for (const mapping of body) put(world.productMappings, { id: '', dealername, ...mapping, createdby });
      return { message: 'Zoho Book Product Details Saved Successfully' };
    },
  );
}

/** One without an id is new. */
function put<T extends { id: number | string }>(mappings: T[], mapping: T) {
  const at = mappings.findIndex(({ id }) => String(id) === mapping.id);
  if (at < 0) mappings.push({ ...mapping, id: mappings.length + 1 });
  else mappings[at] = { ...mapping, id: mappings[at].id };
}
