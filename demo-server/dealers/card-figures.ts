import type { CardDevice, Stage, StageCounts } from '@app/delar-application/esim-dashboards/card-figures';
import type { EndingYear } from '@app/delar-application/esim-dashboards/card-end-dashboard/card-end-dashboard.page';
import type { YearlyRenewals } from '@app/delar-application/esim-dashboards/card-end-dashboard/dashboardgrid/renewal-years';
import type { StringFields, Routes } from '../routes.ts';
import { cardStatus, findLastActivationOrRenewal } from '../world/services.ts';
import { cardProviders } from '../world/supply.ts';
import { contactNumberOf } from '../world/users.ts';
import type { Device, DeviceService, World } from '../world.ts';

/** A card at one of its stages. */
interface Staged {
  device: Device;
  service: DeviceService;
  ends: string;
}

/** How many cards were activated, and how many end, stage by stage and year by year. */
export function cardFigures({ web }: Routes, world: World) {
  /** A dealer is named by his id or by that of his company. */
  const heldBy = (name: string) =>
    name === 'All'
      ? world.devices
      : world.dealers
          .filter(({ id, companyId }) => [id, companyId].includes(name))
          .flatMap(({ id }) => world.devices.filterBy('dealerId', id));
  const isStage = ({ request: { kind }, activationDate }: DeviceService) => activationDate && (kind === 'ca' || kind === 'renewal');
  const isWithin = (day: string, { fromdate, todate }: StringFields) => day >= fromdate && day <= todate;
  const sellerOf = ({ iccidNo }: Device) => world.simOrders.findBy('orderNo', world.sim(iccidNo)!.orderNo)?.provider ?? '';

  const activated = (query: StringFields): Staged[] =>
    heldBy(query.dealer).flatMap(device =>
      world.deviceServices
        .filterBy('imeiNo', device.imeiNo)
        .filter(service => isStage(service) && isWithin(service.activationDate, query))
        .map(service => ({ device, service, ends: service.endDate })),
    );
  /** A renewed card ends later. */
  const ending = (query: StringFields): Staged[] =>
    heldBy(query.dealer).flatMap(device => {
      const ends = world.sim(device.iccidNo)!.validUntil;
      const service = isWithin(ends, query) && findLastActivationOrRenewal(world, device.imeiNo);
      return service ? [{ device, service, ends }] : [];
    });

  const row = ({ device, service, ends }: Staged): CardDevice => {
    const sim = world.sim(device.iccidNo)!;
    const vehicle = world.vehicle(device.vin);
    const company = world.company(vehicle?.companyId);
    return {
      serviceprovider: sellerOf(device),
      imei: device.imeiNo,
      iccidno1: sim.iccidNo,
      sim1: sim.simNo1,
      sim2: sim.simNo2,
      plateno: vehicle?.record.plateNo ?? '',
      companyname: company?.name ?? '',
      contactno: contactNumberOf(company),
      cardactivationdate: service.activationDate,
      cardenddate: ends,
      cardstatus: cardStatus(world, device),
      dealername: world.dealerById(device.dealerId)?.name ?? '',
    };
  };

  const stageOf = ({ service: { stage } }: Staged) => (stage ? `RE${stage}` : 'CA') as Stage;
  for (const [path, cards] of [
    ['/esim/getDeviceActivation', activated],
    ['/esim/getDeviceEnd', ending],
  ] as const) {
    web.get(`${path}Count`, ({ query }) => {
      const counts: StageCounts = { CA: 0, RE1: 0, RE2: 0, RE3: 0, RE4: 0, RE5: 0, Total: 0 };
      for (const card of cards(query)) {
        counts[stageOf(card)]++;
        counts.Total++;
      }
      return counts;
    });
    web.get(path, ({ query }) =>
      cards(query)
        .filter(card => query.status === 'Total' || query.status === stageOf(card))
        .map(row),
    );
  }

  const byYear = <T extends { ends: string }>(cards: T[]) =>
    [...new Set(cards.map(({ ends }) => ends.slice(0, 4)))]
      .sort()
      .map(year => ({ year, cards: cards.filter(({ ends }) => ends.startsWith(year)) }));
  const key = (seller: string) => seller.replace(/\s/g, '').toLowerCase();

  web.get('/esim/getCurrentMonthCardEndCount', ({ query }) =>
    byYear(ending(query)).map(({ year, cards }) => {
      const of = (seller: string) => cards.filter(({ device }) => sellerOf(device) === seller).length;
      const counts = cardProviders.map(seller => [key(seller), of(seller)]);
      return { year, ...Object.fromEntries(counts), total: cards.length } as EndingYear;
    }),
  );
  /** Of the cards whose time ran out, with or without a renewal that followed. */
  web.get('/esim/getCurrentMonthRenewalCount', ({ query }): YearlyRenewals => {
    const due = heldBy(query.dealer).flatMap(device =>
      world.deviceServices
        .filterBy('imeiNo', device.imeiNo)
        .filter(service => isStage(service) && isWithin(service.endDate, query))
        .map(({ endDate, stage }) => ({ device, ends: endDate, isRenewed: findLastActivationOrRenewal(world, device.imeiNo)!.stage > stage })),
    );
    const data = byYear(due).map(({ year, cards }) => {
      const counts = cardProviders.flatMap(seller => {
        const own = cards.filter(({ device }) => sellerOf(device) === seller);
        const active = own.filter(({ device }) => cardStatus(world, device) === 'Active');
        return [
          [`${key(seller)}renewal`, own.filter(({ isRenewed }) => isRenewed).length],
          [`${key(seller)}active`, active.length],
        ];
      });
      return { year, ...Object.fromEntries(counts) };
    });
    return { serviceprovider: cardProviders, data };
  });
}
