import { EsimDevice } from './esim-device';

/** The stages of a device's SIM cards: 6 is the commercial activation, 1 to 5 are the renewals after it. */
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

/** A device at one stage, with the service request that belongs to it. */
export interface StagedDevice extends EsimDevice {
  carequestid?: string;
  renewalrequestid?: string;
}

/** The card statuses that forms offer. The server also accepts any other text. */
export const cardStatuses = ['Active', 'Deactive', 'Suspended', 'Expired'];

/** Sent as a card's end date, because the server calculates the actual date from the activation date. */
export const endDateSetByServer = '';
