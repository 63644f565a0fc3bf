import { textOrEmpty } from '@app/services/missing-values';
import { isEmptyResponse, isRecordList } from '@app/services/server/server';

/**
 * A zone together with one of its vehicles, if it has any. For a zone with several vehicles, the server sends one
 * record per vehicle.
 */
export interface ZoneRecord {
  /** Not a status, despite the name, but the zone's ID in lists, associations and deletions. */
  Status: string | number;
  /** "---" or `null` if the zone has no vehicles. */
  Vin: string | null;
  id: string | number;
  Zone: string;
  Area: string;
  /** For a circle, its centre and a point on its edge: "latitude,longitude|latitude,longitude". */
  Latlng: string | null;
  Shape: string;
  /** The zone's ID when we update it. Other requests use `Status`. */
  Id: string | number;
}

export const zoneTypes = ['Preferred', 'Restricted'] as const;
export type ZoneType = (typeof zoneTypes)[number];

export const getZoneType = ({ Area }: ZoneRecord): ZoneType => (Area === 'Restricted' ? 'Restricted' : 'Preferred');

/** A zone as shown in a list, which is either for a single vehicle or for the whole fleet. */
export interface ZoneSummary {
  /** The zone's record for the vehicle that the list is for. Falls back to the zone's first record. */
  record: ZoneRecord;
  /**
   * Whether the zone is associated with the vehicle that the list is for. `false` if the list is for the whole fleet.
   */
  isAssociated: boolean;
  /** Records of all vehicles that are associated with the zone. */
  vehicles: ZoneRecord[];
}

/**
 * Parses the list of zones, which the server sends as an object with one list of records per zone. An empty response
 * means that there are no zones. Returns `undefined` for anything else, such as a refusal.
 */
export function parseZones(response: unknown): Record<string, ZoneRecord[]> | undefined {
  if (isEmptyResponse(response)) return {};
  const isZoneList = response instanceof Object && Object.values(response).every(isRecordList);
  return isZoneList ? (response as Record<string, ZoneRecord[]>) : undefined;
}

const hasVehicle = ({ Vin }: ZoneRecord) => !!textOrEmpty(Vin);

/** Returns one summary per zone. Pass a `vin` if the list is for a single vehicle. */
export const toZoneSummaries = (zones: Record<string, ZoneRecord[]>, vin?: string): ZoneSummary[] =>
  Object.values(zones)
    .filter(records => records.length)
    .map(records => {
      const vehicleRecord = vin ? records.find(({ Vin }) => Vin === vin) : undefined;
      return {
        record: vehicleRecord ?? records[0],
        isAssociated: !!vehicleRecord,
        vehicles: records.filter(hasVehicle),
      };
    });
