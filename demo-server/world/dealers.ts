import { addFleet } from './fleet.ts';
import { addCompany, type Dealer, type World } from '../world.ts';

export const maker = 'qenta-sa';
const password = 'dealer-demo';

/** The first three keep the stock; below the first stand others, one of them two steps down. */
export const createDealers = (): Dealer[] => [
  { id: 'north', password, name: 'North Telematics', suffix: '12', companyId: 'north', parentId: maker },
  { id: maker, password, name: 'Qenta', suffix: '21', companyId: 'qenta' },
  { id: 'brenk-sa', password, name: 'Brenk', suffix: '34', companyId: 'brenk', parentId: maker },
  { id: 'east', password, name: 'East Fitments', suffix: '121', companyId: 'east', parentId: 'north' },
  { id: 'hill', password, name: 'Hill Road Motors', suffix: '122', companyId: 'hill', parentId: 'north' },
  {
    id: 'quay',
    password,
    name: 'Quay <img src=x onerror=alert(1)>',
    suffix: '123',
    companyId: 'quay',
    parentId: 'north',
  },
  { id: 'pier', password, name: 'Pier Auto Electric', suffix: '1231', companyId: 'pier', parentId: 'quay' },
];

/** Hands part of the stock on, and gives the maker and a sub-dealer customers of their own. */
export function addCustomers(world: World) {
  const stock = world.devices.of('dealerId', 'north').filter(({ vin }) => !vin);
  for (const [i, device] of stock.slice(0, 24).entries()) {
    world.devices.change(device, { dealerId: ['east', 'hill', 'quay', 'pier'][i % 4] });
  }

  for (const [id, name, dealerId, vehicles] of [
    ['ridge', 'Ridge Works <img src=x onerror=alert(1)>', maker, 14],
    ['ferry', 'Ferry Street Cabs', 'hill', 5],
  ] as const) {
    addCompany(world, id, name, dealerId);
    addFleet(world, id, vehicles);
  }
}
