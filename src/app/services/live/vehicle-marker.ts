import type { ClusterMarker } from '../maps/auth-map.service';
import type { LiveRecord } from './live-record';

/** Builds a vehicle's marker for a map with marker clustering. */
export const buildVehicleMarker = (vehicle: LiveRecord, img: string): ClusterMarker<LiveRecord> => ({
  img,
  plateNo: vehicle.plateNo,
  status: vehicle.status,
  timeStamp: vehicle.timeStamp,
  lat: vehicle.latitude,
  lng: vehicle.longitude,
  data: vehicle,
});
