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

/** Something that the provider bills. */
export interface ProviderAction {
  actionname: string;
}

export const productsOf = (actionname: string) => get('/sensorise/getSensoriseProductDetails', { actionname });
