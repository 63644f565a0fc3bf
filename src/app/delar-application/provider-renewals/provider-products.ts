import { get } from '@app/services/server/request';

export interface ProviderProduct {
  id: number;
  actionname: string;
  productname: string;
  price: string;
  latefees: string;
  createdby: string;
  createddate: string;
}

export const buildProductsRequest = (actionname: string) =>
  get('/sensorise/getSensoriseProductDetails', { actionname });
