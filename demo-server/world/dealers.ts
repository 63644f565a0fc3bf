import { maker as qenta } from '../../src/app/services/session/maker.ts';
import type { Dealer } from '../world.ts';

export const manufacturerId = qenta.userId;
const password = 'dealer-demo';

/** The first three keep the stock; below the first stand others, one of them two steps down. */
export const createDealers = (): Dealer[] => [
  { id: 'north', password, name: 'North Telematics', suffix: '12', companyId: 'north', parentId: manufacturerId },
  { id: manufacturerId, password, name: 'Qenta', suffix: qenta.companySuffix, companyId: qenta.companyId },
  { id: 'brenk-sa', password, name: 'Brenk', suffix: '34', companyId: 'brenk', parentId: manufacturerId },
  { id: 'east', password, name: 'East Fitments', suffix: '121', companyId: 'east', parentId: 'north' },
  { id: 'hill', password, name: 'Hill Road Motors', suffix: '122', companyId: 'hill', parentId: 'north' },
  {
    id: 'quay',
    password,
    name: 'Quay',
    suffix: '123',
    companyId: 'quay',
    parentId: 'north',
  },
  { id: 'pier', password, name: 'Pier Auto Electric', suffix: '1231', companyId: 'pier', parentId: 'quay' },
];
