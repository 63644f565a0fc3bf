import type { MappedSim } from '@app/delar-application/esim-billing/esim-accounts-mapping/esim-accounts-mapping.page';
import type { SimBill } from '@app/delar-application/esim-billing/esim-billing-generation/esim-billing-generation.page';
import type { BillingPlan } from '@app/delar-application/esim-billing/esim-billing-plan/esim-billing-plan.page';
import { jsonAsPlainText, type StringFields, type Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { cardProviders } from '../world/supply.ts';
import type { World } from '../world.ts';

/** The provider account that a SIM number is billed to. */
type SimAccount = Pick<MappedSim, 'provider' | 'accountno' | 'createdby'>;

/** Adds the routes for SIM card billing: the providers' plans and accounts, and the bills calculated from them. */
export function esimBilling(routes: Routes, world: World) {
  const plans: BillingPlan[] = [
    { planid: 1, provider: 'Airtel M2M', planname: 'IoT 10 & SMS', planamount: '35', createdby: manufacturerId },
    { planid: 2, provider: 'Airtel M2M', planname: 'IoT 50', planamount: '62.50', createdby: manufacturerId },
    { planid: 3, provider: 'Intalia', planname: 'Fleet', planamount: '40', createdby: manufacturerId },
  ];
  const accountsBySim = createSimAccounts(world);

  routes.web.get('/esim/getEsimProvider', () => cardProviders);
  addPlanRoutes(routes, plans);
  addAccountRoutes(routes, world, accountsBySim);
  addBillRoutes(routes, plans, accountsBySim);
}

/**
 * Assigns a few sample SIM cards to billing accounts, keyed by SIM number. Two thirds of these cards are billed to the
 * first account.
 */
function createSimAccounts(world: World) {
  const provider = 'Airtel M2M';
  const order = world.simOrders.find(order => order.provider === provider)!;
  const sims = world.sims.filterBy('orderNo', order.orderNo).slice(0, 12);
  const accountsBySim = new Map<string, SimAccount>();
  for (const [i, { simNo1 }] of sims.entries()) {
    const accountno = i < 8 ? '70010044' : '70010045';
    accountsBySim.set(simNo1, { provider, accountno, createdby: manufacturerId });
  }
  return accountsBySim;
}

function addPlanRoutes({ web }: Routes, plans: BillingPlan[]) {
  let lastPlanId = plans.length;

  web.get('/esim/getEsimBillingPlan', () => plans);
  web.get('/esim/getProviderBillingPlan', ({ query }) =>
    plans.filter(({ provider }) => provider === query.provider).map(({ planname }) => planname),
  );

  /** Updates the plan with the given ID, or adds a new one if the ID is empty. */
  web.post<Record<keyof BillingPlan, string>>('/esim/saveEsimBillingPlan', ({ body }) => {
    const existingPlan = plans.find(({ planid }) => String(planid) === body.planid);
    if (body.planid && !existingPlan) return { message: 'This plan has been deleted' };
    const isValidAmount = Number(body.planamount) >= 0;
    if (!isValidAmount) return { message: 'Invalid Plan Amount' };
    const isNameTaken = plans.some(
      plan => plan !== existingPlan && plan.provider === body.provider && plan.planname === body.planname,
    );
    if (isNameTaken) return { message: 'Plan Name Already Exists' };

    if (existingPlan) Object.assign(existingPlan, { ...body, planid: existingPlan.planid });
    else plans.push({ ...body, planid: ++lastPlanId });
    return { message: 'Esim Billing Plan Saved Successfully' };
  });

  web.post('/esim/DeleteEsimBillingPlan', ({ query }) => {
    const index = plans.findIndex(({ planid }) => String(planid) === query.planid);
    if (index < 0) return jsonAsPlainText({ message: 'This plan has been deleted' });
    plans.splice(index, 1);
    return jsonAsPlainText({ message: 'Esim Billing Plan Deleted Successfully' });
  });
}

function addAccountRoutes({ web }: Routes, world: World, accountsBySim: Map<string, SimAccount>) {
  const findSim = (simNo: string) => world.sims.find(({ simNo1, simNo2 }) => simNo === simNo1 || simNo === simNo2);

  web.get('/esim/getAllEsimAccountMapping', () =>
    [...accountsBySim].map(([simno, account]): MappedSim => {
      const iccidno = findSim(simno)?.iccidNo ?? '';
      const imeino = world.devices.findBy('iccidNo', iccidno)?.imeiNo ?? '';
      return { ...account, simno, iccidno, imeino };
    }),
  );
  web.get('/esim/getProviderAccountNo', ({ query }) => {
    const accounts = [...accountsBySim.values()].filter(({ provider }) => provider === query.provider);
    return [...new Set(accounts.map(({ accountno }) => accountno))];
  });

  web.post<Pick<MappedSim, 'provider' | 'accountno' | 'simno' | 'createdby'>[]>(
    '/esim/saveEsimAccountMapping',
    ({ body }) => {
      const invalidRow = body.find(({ simno }) => !findSim(simno));
      if (invalidRow) return { message: `Invalid SIM No ${invalidRow.simno}` };
      for (const { simno, ...account } of body) accountsBySim.set(simno, account);
      return { message: 'Esim Account Mapping Saved Successfully' };
    },
  );
}

function addBillRoutes({ web }: Routes, plans: BillingPlan[], accountsBySim: Map<string, SimAccount>) {
  /** Creates a bill for each SIM number on the account. Partial calendar months are charged in full. */
  const createBills = ({ provider, planname, accountno, fromdate, todate, createdby }: StringFields): SimBill[] => {
    const plan = plans.find(plan => plan.provider === provider && plan.planname === planname);
    if (!plan || todate < fromdate) return [];
    const amount = Number(plan.planamount) * countMonths(fromdate, todate);
    return [...accountsBySim]
      .filter(([, account]) => account.provider === provider && account.accountno === accountno)
      .map(([simno]) => ({ provider, planname, accountno, simno, fromdate, todate, amount, createdby }));
  };

  web.post<StringFields>('/esim/getEsimBillingGeneration', ({ body }) => createBills(body));
  web.get('/esim/getTotalBillAmount', ({ query }) =>
    createBills(query).reduce((total, { amount }) => total + Number(amount), 0),
  );
}

/** Counts the calendar months in a period, including partial ones. */
function countMonths(fromDate: string, toDate: string) {
  const [fromYear, fromMonth] = fromDate.split('-').map(Number);
  const [toYear, toMonth] = toDate.split('-').map(Number);
  return (toYear - fromYear) * 12 + toMonth - fromMonth + 1;
}
