import { get } from '@app/services/server/request';

/** A device in the request body for a new box. */
export interface DeviceLine {
  iccidno: string;
  imei: string;
  vltdsno: string;
}

/** A new box, as the server expects it. Lists use different keys: see `ListedBox`. */
export interface NewBox {
  companyid: string;
  branchid: string;
  serialno: string | number;
  quantity: number;
  createdby: string;
  salesdetail: readonly DeviceLine[];
  devicemodel: string;
}

export interface ListedBox {
  serialno: string;
  qty: number;
  date: string;
  createdby: string;
}

/** A device in a box, as the server returns it. */
export interface BoxedDevice {
  iccidno1: string;
  simno1: string;
  imei: string;
  vltdsno: string;
}

export const buildBoxDevicesRequest = (companyId: string, boxNumber: string) =>
  get('/esim/getEsimProductionDetail', { companyid: companyId, serialno: boxNumber });
