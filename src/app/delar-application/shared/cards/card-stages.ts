import { EsimDevice } from './esim-device';

/**
 * A stage in the life of a device's SIM card: 6 is the commercial activation (CA), and 1 to 5 are the renewals that
 * follow.
 */
export type CardStage = 1 | 2 | 3 | 4 | 5 | 6;

export const activationStage = 6;

export const cardStages: readonly { stage: CardStage; name: string }[] = [
  { stage: activationStage, name: 'CA' },
  { stage: 1, name: 'Renewal 1' },
  { stage: 2, name: 'Renewal 2' },
  { stage: 3, name: 'Renewal 3' },
  { stage: 4, name: 'Renewal 4' },
  { stage: 5, name: 'Renewal 5' },
];

/** A device with the data for one stage of its SIM card, including the ID of that stage's service request. */
export interface StagedDevice extends EsimDevice {
  carequestid?: string;
  renewalrequestid?: string;
}

/** Card statuses that users can choose from. Uploaded spreadsheets may contain others too. */
export const cardStatuses = ['Active', 'Deactive', 'Suspended', 'Expired'];

/** We send an empty end date because the server works out the real one. */
export const endDateSetByServer = '';
