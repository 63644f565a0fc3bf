import type { InventoryItem } from '@app/fms/workshop/inventory-item';
import type { JobCard, SparePartLine } from '@app/fms/workshop/job-card';
import type { Routes } from '../routes.ts';
import { isPlateOfCompany } from '../world/books.ts';
import type { StoredJobCard, World } from '../world.ts';

/** Who created and last updated a record, and when. */
interface ChangeInfo {
  createddate: string | null;
  createdby: string | null;
  updateddate: string | null;
  /** For an existing line on a job card, this is the user who created the line, not the one who edited it. */
  updatedby: string | null;
}
type SentLine = Omit<SparePartLine, 'id' | 'jobno' | 'branchid'> & ChangeInfo & { id: string; branch_id: string };
type SentJobCard = Omit<JobCard, 'jobno' | 'fmsJobInventory'> &
  ChangeInfo & { jobno: string; branchid: string; userid: string; fmsJobInventory: SentLine[] };

const invalidDataMessage = { message: 'Invalid Data' };

/** Endpoints for hauliers' spare parts and for the job cards of their workshops. */
export function addWorkshopRoutes(routes: Routes, world: World) {
  addInventoryRoutes(routes, world);
  addJobCardRoutes(routes, world);
}

function addInventoryRoutes({ web, fms }: Routes, world: World) {
  const listItems = (companyId: string) => world.spareParts.filterBy('companyId', companyId).map(({ item }) => item);
  fms.get('/inventorymaster/getFmsInventoryMasterAll', ({ query }) => listItems(query.companyid));
  fms.get('/inventorymaster/getFmsInventory', ({ query }) => listItems(query.companyid));

  /** Imports items from a spreadsheet. If an item number is already in the inventory, the existing item is replaced. */
  web.post<(InventoryItem & { companyid: string })[]>('/inventorymaster/fmsSaveInventoryMaster', ({ body }) => {
    // For most empty cells, the app sends the text "undefined".
    const hasContent = (text: string) => text.trim() !== '' && text !== 'undefined';
    const isIdentifiable = ({ itemno, description, partno, facode, assetdescrption }: InventoryItem) =>
      [itemno, description, partno, facode, assetdescrption].some(hasContent);
    if (!body.length || !body.every(isIdentifiable)) return invalidDataMessage;

    for (const item of body) {
      const storedPart = world.spareParts
        .filterBy('companyId', item.companyid)
        .find(part => hasContent(item.itemno) && part.item.itemno === item.itemno);
      if (storedPart) storedPart.item = item;
      else world.spareParts.add({ companyId: item.companyid, item });
    }
    return { message: 'Inventory Updated Successfully' };
  });
}

function addJobCardRoutes({ fms }: Routes, world: World) {
  fms.get('/jobcard/getFmsJobCardAll', ({ query }) => {
    const newestJobsFirst = world.jobCards.filterBy('companyId', query.companyid).reverse();
    return newestJobsFirst.map(toJobCard);
  });

  let lastJobNo = Math.max(0, ...world.jobCards.map(({ jobNo }) => jobNo));
  let lastLineId = Math.max(0, ...world.jobCards.flatMap(({ card }) => card.fmsJobInventory.map(({ id }) => id)));

  fms.post<SentJobCard>('/jobcard/fmsSaveJobCard', ({ body }) => {
    const { companyid: companyId, vin: plateNo, jobno, fmsJobInventory, ...sentCard } = body;
    const storedJob = world.jobCards.filterBy('jobNo', jobno).find(job => job.companyId === companyId);
    const isKnownPlate = isPlateOfCompany(world, companyId, plateNo, storedJob);
    const isUnknownJob = jobno && !storedJob;
    if (!isKnownPlate || isUnknownJob) return invalidDataMessage;

    const jobNo = storedJob?.jobNo ?? ++lastJobNo;
    // The app always sends every line of a job card, so any missing lines have been deleted.
    const lines = fmsJobInventory.map(line => {
      const lineId = Number(line.id) || ++lastLineId;
      return toStoredLine(line, lineId, jobNo);
    });
    const card = {
      ...omit(sentCard, 'branchid', 'userid', 'createddate', 'createdby', 'updateddate', 'updatedby'),
      fmsJobInventory: lines,
    };
    if (storedJob) {
      world.jobCards.update(storedJob, { plateNo, card });
      return { message: 'Job Card Updated Successfully' };
    }
    world.jobCards.add({ jobNo, companyId, plateNo, card });
    return { message: 'Job Card Saved Successfully' };
  });
}

function toStoredLine({ branch_id: branchid, ...line }: SentLine, lineId: number, jobNo: number): SparePartLine {
  const creator = line.createdby ?? line.updatedby;
  return {
    ...omit(line, 'createddate', 'updateddate', 'updatedby'),
    id: lineId,
    jobno: jobNo,
    branchid,
    createdby: creator,
  };
}

const toJobCard = ({ jobNo, companyId, plateNo, card }: StoredJobCard): JobCard => ({
  companyid: companyId,
  jobno: jobNo,
  vin: plateNo,
  ...card,
});

/** Returns a copy of a record without the given keys. */
const omit = <T extends object, Key extends keyof T>(record: T, ...keys: Key[]) =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key as Key))) as Omit<T, Key>;
