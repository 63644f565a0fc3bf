import { get } from '@app/services/server/request';

/** A device in a box, as a new box names it. */
export interface DeviceLine {
  iccidno: string;
  imei: string;
  vltdsno: string;
}

/** A numbered carton of devices, as the servers take it. Lists name its count and its date differently. */
export interface Box {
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

/** A device in a box, as the servers tell it. */
export interface BoxedDevice {
  iccidno1: string;
  simno1: string;
  imei: string;
  vltdsno: string;
}

export const boxContents = (companyid: string, serialno: string) =>
  get('/esim/getEsimProductionDetail', { companyid, serialno });
