import type { MappedSim } from '@app/delar-application/esim-billing/esim-accounts-mapping/esim-accounts-mapping.page';
import type { SimBill } from '@app/delar-application/esim-billing/esim-billing-generation/esim-billing-generation.page';
import type { BillingPlan } from '@app/delar-application/esim-billing/esim-billing-plan/esim-billing-plan.page';
import type { StringFields, Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { cardProviders } from '../world/supply.ts';
import type { World } from '../world.ts';

/** What the providers charge for the maker's cards: by plan, and account by account. */
export function esimBilling({ web }: Routes, world: World) {
  const createdby = manufacturerId;
  const plans: BillingPlan[] = [
    { planid: 1, provider: 'Airtel M2M', planname: 'IoT 10 & SMS', planamount: '35', createdby },
    { planid: 2, provider: 'Airtel M2M', planname: 'IoT 50', planamount: '62.50', createdby },
    { planid: 3, provider: 'Intalia', planname: 'Fleet', planamount: '40', createdby },
  ];
  const accounts = new Map<string, Pick<MappedSim, 'provider' | 'accountno' | 'createdby'>>();
  const orders = world.simOrders.filter(({ provider }) => provider === 'Airtel M2M');
  for (const [i, { simNo1 }] of world.sims.filterBy('orderNo', orders[0].orderNo).slice(0, 12).entries()) {
    accounts.set(simNo1, { provider: 'Airtel M2M', accountno: i < 8 ? '70010044' : '70010045', createdby });
  }

  web.get('/esim/getEsimProvider', () => cardProviders);

  web.get('/esim/getEsimBillingPlan', () => plans);
  let lastId = plans.length;
  web.post<Record<keyof BillingPlan, string>>('/esim/saveEsimBillingPlan', ({ body }) => {
    const former = plans.find(({ planid }) => String(planid) === body.planid);
    if (body.planid && !former) return { message: 'This plan has been deleted' };
    if (!(Number(body.planamount) >= 0)) return { message: 'Invalid Plan Amount' };
    const isTaken = plans.some(
      plan => plan !== former && plan.provider === body.provider && plan.planname === body.planname,
    );
    if (isTaken) return { message: 'Plan Name Already Exists' };
    if (former) Object.assign(former, { ...body, planid: former.planid });
    else plans.push({ ...body, planid: ++lastId });
    return { message: 'Esim Billing Plan Saved Successfully' };
  });
  web.post('/esim/DeleteEsimBillingPlan', ({ query }) => {
    const at = plans.findIndex(({ planid }) => String(planid) === query.planid);
    if (at < 0) return JSON.stringify({ message: 'This plan has been deleted' });
    plans.splice(at, 1);
    return JSON.stringify({ message: 'Esim Billing Plan Deleted Successfully' });
  });

  const simOf = (simno: string) => world.sims.find(({ simNo1, simNo2 }) => [simNo1, simNo2].includes(simno));
  web.get('/esim/getAllEsimAccountMapping', () =>
    [...accounts].map(([simno, account]): MappedSim => {
      const iccidno = simOf(simno)?.iccidNo ?? '';
      return { ...account, simno, iccidno, imeino: world.devices.findBy('iccidNo', iccidno)?.imeiNo ?? '' };
    }),
  );
  web.post<Pick<MappedSim, 'provider' | 'accountno' | 'simno' | 'createdby'>[]>(
    '/esim/saveEsimAccountMapping',
    ({ body }) => {
      const unknown = body.find(({ simno }) => !simOf(simno));
      if (unknown) return { message: `Invalid SIM No ${unknown.simno}` };
      for (const { simno, ...account } of body) accounts.set(simno, account);
      return { message: 'Esim Account Mapping Saved Successfully' };
    },
  );

  web.get('/esim/getProviderBillingPlan', ({ query }) =>
    plans.filter(({ provider }) => provider === query.provider).map(({ planname }) => planname),
  );
  web.get('/esim/getProviderAccountNo', ({ query }) => [
    ...new Set(
      [...accounts.values()].filter(({ provider }) => provider === query.provider).map(each => each.accountno),
    ),
  ]);

  /** Each month that has begun costs the plan's amount. */
  const bills = ({ provider, planname, accountno, fromdate, todate, createdby }: StringFields): SimBill[] => {
    const plan = plans.find(each => each.provider === provider && each.planname === planname);
    const [from, to] = [fromdate, todate].map(day => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7)));
    if (!plan || todate < fromdate) return [];
    const amount = Number(plan.planamount) * (to - from + 1);
    return [...accounts]
      .filter(([, account]) => account.provider === provider && account.accountno === accountno)
      .map(([simno]) => ({ provider, planname, accountno, simno, fromdate, todate, amount, createdby }));
  };
  web.post<StringFields>('/esim/getEsimBillingGeneration', ({ body }) => bills(body));
  web.get('/esim/getTotalBillAmount', ({ query }) =>
    bills(query).reduce((total, { amount }) => total + Number(amount), 0),
  );
}
