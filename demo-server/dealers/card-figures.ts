import type { SimCard, Stage, StageCounts } from '@app/delar-application/esim-dashboards/card-figures';
import type { YearlyCardEndCounts } from '@app/delar-application/esim-dashboards/card-end-dashboard/card-end-dashboard.page';
import type { YearlyRenewals } from '@app/delar-application/esim-dashboards/card-end-dashboard/dashboardgrid/renewal-years';
import type { StringFields, Routes } from '../routes.ts';
import { activationStage, getCardStatus, findLastActivationOrRenewal } from '../world/services.ts';
import { cardProviders } from '../world/supply.ts';
import { getContactNumber } from '../world/users.ts';
import type { Device, DeviceService, World } from '../world.ts';

/** A card's activation or one of its renewals. */
interface CardStage {
  device: Device;
  service: DeviceService;
  endDate: string;
}

/**
 * Adds endpoints that count and list the cards activated, renewed or expiring within a period. Counts are grouped by
 * stage, or by year and provider.
 */
export function cardFigures(routes: Routes, world: World) {
  addStageRoutes(routes, world);
  addYearRoutes(routes, world);
}

function addStageRoutes({ web }: Routes, world: World) {
  for (const [path, findCards] of [
    ['/esim/getDeviceActivation', findActivatedCards],
    ['/esim/getDeviceEnd', findEndingCards],
  ] as const) {
    web.get(`${path}Count`, ({ query }) => countByStage(findCards(world, query)));
    web.get(path, ({ query }) =>
      findCards(world, query)
        .filter(card => query.status === 'Total' || query.status === getStageName(card))
        .map(card => toSimCard(world, card)),
    );
  }
}

function addYearRoutes({ web }: Routes, world: World) {
  const countCards = (cards: { device: Device }[], provider: string) =>
    cards.filter(({ device }) => findProvider(world, device) === provider).length;
  /** Converts a provider's name to the form used in response keys: "Airtel M2M" becomes "airtelm2m". */
  const toProviderKey = (provider: string) => provider.replace(/\s/g, '').toLowerCase();

  web.get('/esim/getCurrentMonthCardEndCount', ({ query }) =>
    groupByYear(findEndingCards(world, query)).map(({ year, cards }) => {
      const counts = cardProviders.map(provider => [toProviderKey(provider), countCards(cards, provider)]);
      return { year, ...Object.fromEntries(counts), total: cards.length } as YearlyCardEndCounts;
    }),
  );
  web.get('/esim/getCurrentMonthRenewalCount', ({ query }): YearlyRenewals => {
    const data = groupByYear(findCardsDueForRenewal(world, query)).map(({ year, cards }) => {
      const renewedCards = cards.filter(({ device, service }) => isRenewedAfter(world, device, service));
      const activeCards = cards.filter(({ device }) => getCardStatus(world, device) === 'Active');
      const counts = cardProviders.flatMap(provider => [
        [`${toProviderKey(provider)}renewal`, countCards(renewedCards, provider)],
        [`${toProviderKey(provider)}active`, countCards(activeCards, provider)],
      ]);
      return { year, ...Object.fromEntries(counts) };
    });
    return { serviceprovider: cardProviders, data };
  });
}

/** Returns each activation or renewal that was completed within the period. */
const findActivatedCards = (world: World, query: StringFields): CardStage[] =>
  findCompletedStages(world, query.dealer).filter(({ service }) => isWithinPeriod(service.activationDate, query));

/** Returns each activation or renewal whose term ends within the period, even if the card has been renewed since. */
const findCardsDueForRenewal = (world: World, query: StringFields): CardStage[] =>
  findCompletedStages(world, query.dealer).filter(({ endDate }) => isWithinPeriod(endDate, query));

/** Returns the cards that expire within the period, taking all renewals, top-ups and extensions into account. */
function findEndingCards(world: World, query: StringFields) {
  const cards: CardStage[] = [];
  for (const device of findDevices(world, query.dealer)) {
    const endDate = world.sim(device.iccidNo)!.validUntil;
    const service = findLastActivationOrRenewal(world, device.imeiNo);
    if (service && isWithinPeriod(endDate, query)) cards.push({ device, service, endDate });
  }
  return cards;
}

/** Returns all completed activations and renewals of a dealer's cards, or of all dealers' cards for "All". */
const findCompletedStages = (world: World, dealerOrCompanyId: string): CardStage[] =>
  findDevices(world, dealerOrCompanyId).flatMap(device =>
    world.deviceServices
      .filterBy('imeiNo', device.imeiNo)
      .filter(
        ({ activationDate, request: { kind } }) => activationDate && (kind === 'activation' || kind === 'renewal'),
      )
      .map(service => ({ device, service, endDate: service.endDate })),
  );

/** Finds a dealer's devices by dealer id or company id. "All" returns the devices of all dealers. */
function findDevices(world: World, dealerOrCompanyId: string): readonly Device[] {
  if (dealerOrCompanyId === 'All') return world.devices;
  return world.dealers
    .filter(({ id, companyId }) => id === dealerOrCompanyId || companyId === dealerOrCompanyId)
    .flatMap(({ id }) => world.devices.filterBy('dealerId', id));
}

const isWithinPeriod = (date: string, { fromdate, todate }: StringFields) => date >= fromdate && date <= todate;

const isRenewedAfter = (world: World, { imeiNo }: Device, { stage }: DeviceService) =>
  findLastActivationOrRenewal(world, imeiNo)!.stage > stage;

const findProvider = (world: World, { iccidNo }: Device) =>
  world.simOrders.findBy('orderNo', world.sim(iccidNo)!.orderNo)?.provider ?? '';

const getStageName = ({ service: { stage } }: CardStage) => (stage === activationStage ? 'CA' : `RE${stage}`) as Stage;

function countByStage(cards: CardStage[]) {
  const counts: StageCounts = { CA: 0, RE1: 0, RE2: 0, RE3: 0, RE4: 0, RE5: 0, Total: cards.length };
  for (const card of cards) counts[getStageName(card)]++;
  return counts;
}

function groupByYear(cards: CardStage[]) {
  const years = new Set(cards.map(({ endDate }) => endDate.slice(0, 4)));
  return [...years].sort().map(year => ({ year, cards: cards.filter(({ endDate }) => endDate.startsWith(year)) }));
}

function toSimCard(world: World, { device, service, endDate }: CardStage): SimCard {
  const sim = world.sim(device.iccidNo)!;
  const vehicle = world.vehicle(device.vin);
  const company = world.company(vehicle?.companyId);
  return {
    serviceprovider: findProvider(world, device),
    imei: device.imeiNo,
    iccidno1: sim.iccidNo,
    sim1: sim.simNo1,
    sim2: sim.simNo2,
    plateno: vehicle?.record.plateNo ?? '',
    companyname: company?.name ?? '',
    contactno: getContactNumber(company),
    cardactivationdate: service.activationDate,
    cardenddate: endDate,
    cardstatus: getCardStatus(world, device),
    dealername: world.dealerById(device.dealerId)?.name ?? '',
  };
}
