import { EsimDevice } from '../../shared/esim-device';

/** A device of a request for commercial activation. */
export interface RequestedDevice extends EsimDevice {
  /** The dealer who made the request. */
  carequestby: string;
}
