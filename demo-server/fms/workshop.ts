import type { InventoryItem } from '@app/fms/workshop/inventory-item';
import type { JobCard, SparePartLine } from '@app/fms/workshop/job-card';
import type { Routes } from '../routes.ts';
import { vehicleCalled } from '../world/books.ts';
import type { Job, World } from '../world.ts';

/** A line that was stored before names its author as the one who changes it. */
type SavedLine = Omit<SparePartLine, 'id' | 'jobno' | 'branchid'> & {
  id: string;
  branch_id: string;
  updatedby: string | null;
};
type SavedCard = Omit<JobCard, 'jobno' | 'fmsJobInventory'> & { jobno: string; fmsJobInventory: SavedLine[] };

const invalid = { message: 'Invalid Data' };

/** The spare parts of hauliers, and the jobs that take them. */
export function workshop({ web, fms }: Routes, world: World) {
  const inventory = (companyId: string) => world.spareParts.of('companyId', companyId).map(({ item }) => item);
  fms.get('/inventorymaster/getFmsInventoryMasterAll', ({ query }) => inventory(query.companyid));
  fms.get('/inventorymaster/getFmsInventory', ({ query }) => inventory(query.companyid));

  /** An item that is there already, by its number, takes the new row. */
  web.post<(InventoryItem & { companyid: string })[]>('/inventorymaster/fmsSaveInventoryMaster', ({ body }) => {
    const isKnown = (text: string) => !!text.trim() && text !== 'undefined';
    if (!body.length || !body.every(row => isKnown(row.itemno) || isKnown(row.description))) return invalid;
    for (const item of body) {
      const former = world.spareParts
        .of('companyId', item.companyid)
        .find(part => isKnown(item.itemno) && part.item.itemno === item.itemno);
      if (former) former.item = item;
      else world.spareParts.add({ companyId: item.companyid, item });
    }
    return { message: 'Inventory Updated Successfully' };
  });

  /** The newest first. */
  fms.get('/jobcard/getFmsJobCardAll', ({ query }) =>
    world.jobCards.of('companyId', query.companyid).map(listed).reverse(),
  );

  let last = Math.max(0, ...world.jobCards.map(({ no }) => no));
  let lastLine = Math.max(0, ...world.jobCards.flatMap(({ card }) => card.fmsJobInventory.map(({ id }) => id)));
  fms.post<SavedCard>('/jobcard/fmsSaveJobCard', ({ body }) => {
    const { companyid: companyId, vin, jobno, fmsJobInventory, ...card } = body;
    const vehicle = vehicleCalled(world, companyId, vin);
    const former = world.jobCards.of('no', jobno).find(job => job.companyId === companyId);
    if (!vehicle || (jobno && !former)) return invalid;
    const no = former?.no ?? ++last;
    // The card comes whole: lines that are missing were deleted.
    const lines = fmsJobInventory.map(({ branch_id: branchid, ...line }): SparePartLine => ({
      ...line,
      id: Number(line.id) || ++lastLine,
      jobno: no,
      branchid,
      createdby: line.createdby ?? line.updatedby,
    }));
    const change = { vehicle, card: { ...card, fmsJobInventory: lines } };
    if (former) world.jobCards.change(former, change);
    else world.jobCards.add({ no, companyId, ...change });
    return { message: former ? 'Job Card Updated Successfully' : 'Job Card Saved Successfully' };
  });
}

const listed = ({ no, companyId, vehicle, card }: Job): JobCard => ({
  companyid: companyId,
  jobno: no,
  vin: vehicle.record.plateNo,
  ...card,
});
