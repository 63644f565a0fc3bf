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
import { missingValue } from '../world/missing-value.ts';
import type { World } from '../world.ts';
import { listProducts } from './service-invoices.ts';

/** Adds endpoints that map dealers and SIM services to customers and products in the external accounting service. */
export function accountMappings(routes: Routes, world: World) {
  addCustomerMappingRoutes(routes, world);
  addSampleProductMappings(world);
  addProductMappingRoutes(routes, world);
}

function addCustomerMappingRoutes({ web }: Routes, world: World) {
  const dealersAsCustomers = world.dealers.map(({ name }, i) => ({ customerId: `C-${101 + i}`, customername: name }));
  const namesakeOfDealerBrenk = { customerId: 'C-120', customername: 'Brenk' };
  const accountingCustomers: AccountCustomer[] = [...dealersAsCustomers, namesakeOfDealerBrenk];
  const mappings = dealersAsCustomers.slice(0, 4).map(({ customerId, customername }, i): CustomerMapping => ({
    id: i + 1,
    dealername: world.dealers[i].id,
    customerid: customerId,
    customername,
    createdby: i === 0 ? missingValue : manufacturerId,
  }));

  web.get('/esim/getZohoBooksCustomers', () => accountingCustomers);
  web.get('/esim/getZohoBooksCustomerDetails', () => mappings);
  web.post<Omit<CustomerMapping, 'createdby'>>('/esim/saveZohoBooksCustomers', ({ query, body }) => {
    const existingMapping = mappings.find(({ dealername }) => dealername === body.dealername);
    const isEditedMapping = String(existingMapping?.id) === body.id;
    if (existingMapping && !isEditedMapping) return { message: `${body.dealername} Is Mapped Already` };
    saveMapping(mappings, { ...body, createdby: query.createdby });
    return { message: 'Zoho Book Customer Details Saved Successfully' };
  });
}

function addProductMappingRoutes({ web }: Routes, world: World) {
  web.get('/esim/getZohoBooksProducts', ({ query }) => listAccountingProducts(query.serviceprovider));
  web.get('/esim/getZohoBooksProductsDetails', () => world.productMappings);
  web.post<Omit<ProductMapping, 'createdby'>>('/esim/saveZohoBooksProducts', ({ query, body }) => {
    const isValidRate = Number(body.rate) >= 0;
    if (!isValidRate) return { message: 'Invalid Rate' };
    saveMapping(world.productMappings, { ...body, createdby: query.createdby });
    return { message: 'Zoho Book Product Details Saved Successfully' };
  });
  web.post<Omit<ProductMapping, 'id' | 'dealername' | 'createdby'>[]>(
    '/esim/saveZohoBooksBulkProducts',
    ({ query: { createdby, dealername }, body }) => {
      for (const mapping of body) saveMapping(world.productMappings, { id: '', dealername, ...mapping, createdby });
      return { message: 'Zoho Book Product Details Saved Successfully' };
    },
  );
}

/** Returns the accounting service's products for a provider's cards. The last two have the same name. */
function listAccountingProducts(provider: string) {
  const products = listProducts(provider).slice(0, 4);
  const namesakeOfLastProduct = { ...products[3], itemid: `${provider}-10`, rate: '150.75' };
  return [...products, namesakeOfLastProduct] satisfies AccountProduct[];
}

function addSampleProductMappings(world: World) {
  for (const serviceprovider of ['Airtel M2M', 'Intalia']) {
    for (const [i, product] of listAccountingProducts(serviceprovider).entries()) {
      const hasDescription = i % 2 === 0;
      const hasPurchaseRate = i < 4;
      world.productMappings.push({
        id: world.productMappings.length + 1,
        dealername: 'north',
        serviceprovider,
        cardstatus: 'Active',
        productid: product.itemid,
        productname: product.itemname,
        description: hasDescription ? product.description : '',
        purchaserate: hasPurchaseRate ? String(product.purchaserate) : '0.0',
        rate: String(product.rate),
        validityperiod: product.validityperiod,
        createdby: manufacturerId,
      });
    }
  }
}

/** Replaces the mapping with the same id. If there isn't one, or the id is empty, adds the mapping with a new id. */
function saveMapping<T extends { id: number | string }>(mappings: T[], mapping: T) {
  const index = mappings.findIndex(({ id }) => String(id) === mapping.id);
  if (index < 0) mappings.push({ ...mapping, id: mappings.length + 1 });
  else mappings[index] = { ...mapping, id: mappings[index].id };
}
