import type { InventoryItem } from '@app/fms/workshop/inventory-item';
import type { JobCard, SparePartLine } from '@app/fms/workshop/job-card';
import type { Routes } from '../routes.ts';
import { isPlateOfCompany } from '../world/books.ts';
import type { StoredJobCard, World } from '../world.ts';

interface Saved {
  createddate: string | null;
  createdby: string | null;
  updateddate: string | null;
  /** A line that was stored before names its author here. */
  updatedby: string | null;
}
type SavedLine = Omit<SparePartLine, 'id' | 'jobno' | 'branchid'> & Saved & { id: string; branch_id: string };
type SavedCard = Omit<JobCard, 'jobno' | 'fmsJobInventory'> &
  Saved & { jobno: string; branchid: string; userid: string; fmsJobInventory: SavedLine[] };

const invalid = { message: 'Invalid Data' };

/** The spare parts of hauliers, and the jobs that take them. */
export function workshop({ web, fms }: Routes, world: World) {
  const inventory = (companyId: string) => world.spareParts.filterBy('companyId', companyId).map(({ item }) => item);
  fms.get('/inventorymaster/getFmsInventoryMasterAll', ({ query }) => inventory(query.companyid));
  fms.get('/inventorymaster/getFmsInventory', ({ query }) => inventory(query.companyid));

  /** An item that is there already, by its number, takes the new row. */
  web.post<(InventoryItem & { companyid: string })[]>('/inventorymaster/fmsSaveInventoryMaster', ({ body }) => {
    const isKnown = (text: string) => !!text.trim() && text !== 'undefined';
    const isNamed = ({ itemno, description, partno, facode, assetdescrption }: InventoryItem) =>
      [itemno, description, partno, facode, assetdescrption].some(isKnown);
    if (!body.length || !body.every(isNamed)) return invalid;
    for (const item of body) {
      const former = world.spareParts
        .filterBy('companyId', item.companyid)
        .find(part => isKnown(item.itemno) && part.item.itemno === item.itemno);
      if (former) former.item = item;
      else world.spareParts.add({ companyId: item.companyid, item });
    }
    return { message: 'Inventory Updated Successfully' };
  });

  /** The newest first. */
  fms.get('/jobcard/getFmsJobCardAll', ({ query }) =>
    world.jobCards.filterBy('companyId', query.companyid).map(listed).reverse(),
  );

  let last = Math.max(0, ...world.jobCards.map(({ jobNo }) => jobNo));
  let lastLine = Math.max(0, ...world.jobCards.flatMap(({ card }) => card.fmsJobInventory.map(({ id }) => id)));
  fms.post<SavedCard>('/jobcard/fmsSaveJobCard', ({ body }) => {
    const { companyid: companyId, vin: plateNo, jobno, fmsJobInventory, ...card } = body;
    const former = world.jobCards.filterBy('jobNo', jobno).find(job => job.companyId === companyId);
    if (!isPlateOfCompany(world, companyId, plateNo, former) || (jobno && !former)) return invalid;
    const jobNo = former?.jobNo ?? ++last;
    // The card comes whole: lines that are missing were deleted.
    const lines = fmsJobInventory.map(({ branch_id: branchid, ...line }): SparePartLine => ({
      ...without(line, 'createddate', 'updateddate', 'updatedby'),
      id: Number(line.id) || ++lastLine,
      jobno: jobNo,
      branchid,
      createdby: line.createdby ?? line.updatedby,
    }));
    const told = without(card, 'branchid', 'userid', 'createddate', 'createdby', 'updateddate', 'updatedby');
    const change = { plateNo, card: { ...told, fmsJobInventory: lines } };
    if (former) world.jobCards.update(former, change);
    else world.jobCards.add({ jobNo, companyId, ...change });
    return { message: former ? 'Job Card Updated Successfully' : 'Job Card Saved Successfully' };
  });
}

/** Lists leave out some of what was sent. */
const without = <T extends object, Key extends keyof T>(record: T, ...keys: Key[]) =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key as Key))) as Omit<T, Key>;

const listed = ({ jobNo, companyId, plateNo, card }: StoredJobCard): JobCard => ({
  companyid: companyId,
  jobno: jobNo,
  vin: plateNo,
  ...card,
});
