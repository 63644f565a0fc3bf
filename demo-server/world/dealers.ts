import { manufacturer } from '../../src/app/services/session/manufacturer.ts';
import type { Dealer } from '../world.ts';

/** The manufacturer's dealer ID, which is also the back office's login. */
export const manufacturerId = manufacturer.userId;
export const manufacturerCompanyId = manufacturer.companyId;

const password = 'dealer-demo';

/** The order matters, because `createWorld` adds devices to the stock of the first three dealers. */
export const createDealers = (): Dealer[] => [
  { id: 'north', password, name: 'North Telematics', code: '12', companyId: 'north', parentId: manufacturerId },
  {
    id: manufacturerId,
    password,
    name: 'Qenta',
    code: manufacturer.companySuffix,
    companyId: manufacturerCompanyId,
  },
  { id: 'brenk-sa', password, name: 'Brenk', code: '34', companyId: 'brenk', parentId: manufacturerId },
  { id: 'east', password, name: 'East Fitments', code: '121', companyId: 'east', parentId: 'north' },
  { id: 'hill', password, name: 'Hill Road Motors', code: '122', companyId: 'hill', parentId: 'north' },
  { id: 'quay', password, name: 'Quay', code: '123', companyId: 'quay', parentId: 'north' },
  { id: 'pier', password, name: 'Pier Auto Electric', code: '1231', companyId: 'pier', parentId: 'quay' },
];
